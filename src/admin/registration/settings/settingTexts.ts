import type { DeviceKindName, SettingField } from '../../../core/model/deviceKinds';
import type { PlainTextKey } from '../../../i18n/i18n';

/** What a switch is called, and what it does in each position. */
interface SwitchTexts {
  label: PlainTextKey;
  on: PlainTextKey;
  off: PlainTextKey;
}

const SWITCHES: Partial<Record<SettingField, SwitchTexts>> = {
  lock: {
    label: 'home.settings.panelLock',
    on: 'home.settings.panelLockOnDescription',
    off: 'home.settings.panelLockOffDescription',
  },
  pushbutton: {
    label: 'home.settings.pushbutton',
    on: 'home.settings.pushbuttonOnDescription',
    off: 'home.settings.pushbuttonOffDescription',
  },
  holdbutton: {
    label: 'home.settings.holdbutton',
    on: 'home.settings.holdbuttonOnDescription',
    off: 'home.settings.holdbuttonOffDescription',
  },
  presshold: {
    label: 'home.settings.presshold',
    on: 'home.settings.pressholdOnDescription',
    off: 'home.settings.pressholdOffDescription',
  },
  networkled: {
    label: 'home.settings.networkled',
    on: 'home.settings.networkledOnDescription',
    off: 'home.settings.networkledOffDescription',
  },
  localapi: {
    label: 'home.settings.localapi',
    on: 'home.settings.localapiOnDescription',
    off: 'home.settings.localapiOffDescription',
  },
  sleep: {
    label: 'home.settings.lcdSleep',
    on: 'home.settings.lcdSleepOnDescription',
    off: 'home.settings.lcdSleepOffDescription',
  },
};
/** A gateway has a meaning of its own for these. */
const GATEWAY_SWITCHES: typeof SWITCHES = {
  lock: {
    label: 'modbusGateway.settings.lock',
    on: 'modbusGateway.settings.lockHint',
    off: 'modbusGateway.settings.lockHint',
  },
  networkled: {
    label: 'modbusGateway.settings.networkled',
    on: 'modbusGateway.settings.networkledHint',
    off: 'modbusGateway.settings.networkledHint',
  },
};
/** Two channels are switches there, the others belong to a curtain. */
const COMBINED_HOLDBUTTON: SwitchTexts = {
  label: 'home.settings.holdbutton',
  on: 'home.settings.combinedHoldbuttonOnDescription',
  off: 'home.settings.combinedHoldbuttonOffDescription',
};

const ORDER: readonly SettingField[] = [
  'lock',
  'backlight',
  'pushbutton',
  'holdbutton',
  'presshold',
  'autoon',
  'networkled',
  'localapi',
  'sleep',
  'theme',
];
const GATEWAY_ORDER: readonly SettingField[] = ['lock', 'networkled', 'backlight', 'localapi'];

/** The settings as they stand on the screen, from top to bottom. */
export const settingsOrder = (kind: DeviceKindName) => (kind === 'modbus' ? GATEWAY_ORDER : ORDER);

/** The texts of a switch; undefined for a setting that is none. */
export function switchTextsOf(field: SettingField, kind: DeviceKindName): SwitchTexts | undefined {
  if (kind === 'wcCurtain' && field === 'holdbutton') return COMBINED_HOLDBUTTON;
  return (kind === 'modbus' ? GATEWAY_SWITCHES[field] : undefined) ?? SWITCHES[field];
}
