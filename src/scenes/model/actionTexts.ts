import { commandFieldsOf, type DeviceKindName, deviceKindOf } from '../../core/model/deviceKinds';
import type { PlainRecord } from '../../core/model/types';
import { isWcPulse, stopsMovement } from '../../devices/commands/deviceCommandBuilder';
import { isDoorbellSceneRingAction } from '../../devices/special/doorbell/doorbellModel';
import { coolerSceneDesiredState } from '../../devices/types/cooler/coolerState';
import { localizeNumber } from '../../i18n/digits';
import { select } from '../../i18n/direction';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { joinParts } from '../../i18n/joinParts';
import { soravelActionDescription } from './soravelTexts';
import { gatewayActionDescription } from './gatewayTexts';
import { asNumber, type SceneValue } from './scene';
import { hotelSwitchOf, type SceneAction } from './sceneDraft';
import { sceneChannelLabel, type SceneTarget } from './sceneTargets';
import { type Description, withUnit } from './textParts';

/** What an action is described by. */
interface Facts {
  /** The channel's name. */
  channel: string;
  index: number;
  /** Null when the service keeps none. */
  value: SceneValue | null;
  isOn: boolean;
  data: PlainRecord;
  action: SceneAction;
  target: SceneTarget;
}
/** Empty where nothing is chosen. */
type Describe = (facts: Facts) => string;

/** Writes a value as a quantity where it is one. A missing value is a dash. */
function quantity(value: unknown): string {
  const number = value === undefined || value === '' ? NaN : Number(value);
  if (Number.isFinite(number)) return localizeNumber(number);
  return typeof value === 'string' && value ? value : '—';
}

const fanText = (fan: unknown): string => {
  if (fan === 0) return i18n.t('actionGuide.thermFanOff');
  if (fan === 4) return i18n.t('actionGuide.thermFanAuto');
  return i18n.t('actionGuide.thermFanSpeed', { n: quantity(fan) });
};

const output: Describe = ({ isOn, channel }) =>
  i18n.t(`sceneBuilder.namedChannel${isOn ? 'On' : 'Off'}`, { channel });

const plug: Describe = ({ isOn, data }) => {
  const seconds = Number(data.duration);
  if (!isOn) return i18n.t('actionGuide.plugSummaryOff');
  if (!(seconds > 0)) return i18n.t('actionGuide.plugSummaryOn');
  return i18n.t('actionGuide.plugSummaryOnTimed', { duration: durationText(seconds) });
};

export const durationText = (seconds: number): string =>
  seconds < 60
    ? i18n.t('actionGuide.durationSeconds', { n: quantity(seconds) })
    : i18n.t('actionGuide.durationMinutes', { n: quantity(Math.floor(seconds / 60)) });

/** What a device can be set to beside on and off, with the words for it. */
const SETTINGS: Readonly<Record<string, (value: unknown) => string>> = {
  brightness: (value) => named('triggerGuide.prop.brightness', withUnit(Number(value), '%')),
  sensitivity: (value) => named('triggerGuide.prop.sensitivity', withUnit(Number(value), ' dB')),
  dtemp: (value) => named('triggerGuide.prop.dtemp', withUnit(Number(value), '°C')),
  mode: (value) => named('triggerGuide.prop.mode', modeText(value)),
  fan: (value) => named('triggerGuide.prop.fan', fanText(value)),
  summer_winter: (value) =>
    named(
      'triggerGuide.prop.summer_winter',
      i18n.t(`triggerGuide.opt.${value ? 'winter' : 'summer'}`),
    ),
  dtemp_water: (value) => named('home.device.temp_water', withUnit(Number(value), '°C')),
  dtemp_radiator: (value) => named('home.device.temp_radiator', withUnit(Number(value), '°C')),
};

const named = (label: PlainTextKey, value: string) => `${i18n.t(label)} ${value}`;

/** Adds to a sentence whatever else the command sets: nothing is stored without a word. */
function withSettings(
  sentence: string | null,
  data: PlainRecord,
  told: readonly string[] = [],
): string {
  const settings = Object.entries(SETTINGS).flatMap(([key, write]) =>
    data[key] === undefined || told.includes(key) ? [] : write(data[key]),
  );
  if (hasColor(data)) settings.unshift(i18n.t('home.rgbColor'));
  const list = settings.join(select('، ', ', '));
  return joinParts(sentence, list && i18n.t('actionGuide.settingsSummary', { settings: list }));
}

/** Older apps have stored only some settings of a device. */
const areStored = (...settings: readonly unknown[]) => !settings.includes(undefined);

const hasColor = ({ red, green, blue }: PlainRecord) => areStored(red, green, blue);

const turned = (facts: Facts) => (facts.value === null ? null : output(facts));

const dimmer: Describe = (facts) => {
  const { isOn, channel: gang, data } = facts;
  const { brightness } = data;
  return isOn && brightness !== undefined
    ? i18n.t('actionGuide.dimmerSummaryOn', { gang, brightness: quantity(brightness) })
    : withSettings(turned(facts), brightness ? { brightness } : {});
};

const upOrDown: Describe = ({ isOn, channel }) =>
  i18n.t(`actionGuide.curtainSummary${isOn ? 'Up' : 'Down'}`, { curtain: channel });

const sideways =
  (first: 'Left' | 'Right', second: 'Left' | 'Right'): Describe =>
  ({ isOn, channel }) =>
    i18n.t(`actionGuide.curtainSummary${isOn ? first : second}`, { curtain: channel });

const remote: Describe = ({ data: { channel } }) =>
  channel === undefined ? '' : i18n.t('actionGuide.remoteSummary', { ch: quantity(channel) });

const hotel: Describe = ({ data }) => {
  const key = hotelSwitchOf(data);
  if (!key) return '';
  return i18n.t(`actionGuide.hotelSummary${data[key] ? 'On' : 'Off'}`, {
    no: quantity(key.replace('switch_ch', '')),
  });
};

const modeText = (mode: unknown) => i18n.t(`actionGuide.thermMode${mode === 1 ? 'Heat' : 'Cool'}`);

const thermostat: Describe = ({ data }) => {
  const { dtemp, mode, fan } = data;
  if (!areStored(dtemp, mode, fan)) return withSettings(null, data);
  return i18n.t('actionGuide.thermSummary', {
    temp: quantity(dtemp),
    mode: modeText(mode),
    fan: fanText(fan),
  });
};

const boiler: Describe = (facts) => {
  const { data } = facts;
  const { power, summer_winter: isWinter, dtemp_water: water, dtemp_radiator: radiator } = data;
  if (power === undefined) return withSettings(null, data);
  if (!power) return withSettings(i18n.t('actionGuide.boilerSummaryOff'), data);
  if (isWinter && areStored(water, radiator)) {
    const temperatures = { water: quantity(water), radiator: quantity(radiator) };
    return i18n.t('actionGuide.boilerSummaryWinter', temperatures);
  }
  if (!isWinter && areStored(isWinter, water)) {
    const sentence = i18n.t('actionGuide.boilerSummarySummer', { water: quantity(water) });
    return withSettings(sentence, data, ['summer_winter', 'dtemp_water']);
  }
  return withSettings(output({ ...facts, isOn: true }), data);
};

const rgbStrip: Describe = (facts) => {
  const { value, data } = facts;
  const { brightness } = data;
  if (value && hasColor(data) && brightness !== undefined) {
    return i18n.t('actionGuide.rgbSummaryOn', { brightness: quantity(brightness) });
  }
  return withSettings(value === 0 ? i18n.t('actionGuide.rgbSummaryOff') : turned(facts), data);
};

const slm: Describe = (facts) => {
  const { value, data } = facts;
  const { sensitivity } = data;
  if (value && sensitivity !== undefined) {
    return i18n.t('actionGuide.slmSummaryOn', { sensitivity: quantity(sensitivity) });
  }
  return withSettings(value === 0 ? i18n.t('actionGuide.slmSummaryOff') : turned(facts), data);
};

/** The levels of the dryer, by the value that sets them. */
export const DRYER_LEVELS = [
  'triggerGuide.opt.lvlOff',
  'triggerGuide.opt.lvl1',
  'triggerGuide.opt.lvl2',
  'triggerGuide.opt.lvl3',
] as const;

const dryer: Describe = ({ value }) => {
  if (!value) return i18n.t('actionGuide.dryerSummaryOff');
  const level = DRYER_LEVELS[Number(value)];
  return i18n.t('actionGuide.dryerSummaryOn', { level: level ? i18n.t(level) : quantity(value) });
};

const curtain: Describe = ({ isOn, channel }) =>
  joinParts(channel, i18n.t(`actionGuide.curtainSummary${isOn ? 'Open' : 'Close'}`));

const wcCurtain: Describe = (facts) =>
  facts.index === 2
    ? joinParts(facts.channel, i18n.t(`triggerGuide.opt.${facts.isOn ? 'open' : 'closed'}`))
    : output(facts);

const stop: Describe = ({ channel }) =>
  i18n.t('actionGuide.curtainSummaryStop', { curtain: channel });

const pulse: Describe = ({ isOn, channel }) =>
  i18n.t(`sceneBuilder.wcPulse${isOn ? 'Trigger' : 'Cancel'}Summary`, { channel });

function cooler({ action }: Facts): Description {
  const state = coolerSceneDesiredState(action);
  if (!state) {
    return { text: i18n.t('sceneBuilder.coolerActionNeedsReplacement'), hasWarning: true };
  }
  const pump = i18n.t(`actionGuide.coolerPump${state.pump ? 'On' : 'Off'}`);
  return {
    text: i18n.t('actionGuide.coolerSummary', { pump, fan: fanText(state.fan) }),
    hasWarning: false,
  };
}

function doorbell({ data, target: { registration } }: Facts): Description {
  if (!isDoorbellSceneRingAction(data)) {
    return { text: i18n.t('doorbell.sceneInvalidAction'), hasWarning: true };
  }
  const lock = registration.device.settings?.lock;
  const isLocked = lock === 1 || lock === true;
  return {
    text: joinParts(
      i18n.t('doorbell.sceneActionCard'),
      isLocked && i18n.t('doorbell.sceneLockedCard'),
    ),
    hasWarning: isLocked,
  };
}

const configured = () => i18n.t('sceneBuilder.configuredAction');

/** Where somebody may have to see to an action, its words come with a warning. */
const ACTIONS: Readonly<Record<DeviceKindName, (facts: Facts) => string | Description>> = {
  plug,
  switch1: output,
  switch2: output,
  switch3: output,
  switch4: output,
  cooler,
  thermostat,
  curtain,
  taviroPlug: plug,
  rgbStrip,
  slm,
  irRemote: remote,
  wcSwitch: (facts) => (isWcPulse(facts.target.registration, facts.index) ? pulse : output)(facts),
  singleDimmer: dimmer,
  dualDimmer: dimmer,
  bridge: configured,
  svCurtain: upOrDown,
  dvCurtain: upOrDown,
  ambrelCurtain: (facts) => (facts.index === 0 ? sideways('Right', 'Left') : upOrDown)(facts),
  relayBox: output,
  shCurtain: sideways('Left', 'Right'),
  dhCurtain: sideways('Left', 'Right'),
  rfRemote: remote,
  boiler,
  wcCurtain,
  hotel,
  dryer,
  quenda: hotel,
  soravel: ({ action, target }) => soravelActionDescription(action, target),
  doorbell,
  modbus: ({ action, target }) => gatewayActionDescription(action, target),
  unknown: configured,
};

/** Whether the action holds nothing that the channel would obey. */
function isEmpty({ value, data }: SceneAction, { registration, channel }: SceneTarget): boolean {
  const fields = commandFieldsOf(deviceKindOf(registration), channel.index);
  return (
    value === null &&
    fields !== null &&
    Object.keys(fields).every((field) => data[field] === undefined)
  );
}

/** What the action does, in one line, and whether someone has to see to it. */
export function sceneActionDescription(action: SceneAction, target: SceneTarget): Description {
  const { registration, channel } = target;
  const value = asNumber(action.value);
  const facts: Facts = {
    channel: sceneChannelLabel(channel),
    index: channel.index,
    value,
    isOn: value === 1,
    data: action.data,
    action,
    target,
  };
  const isStop = stopsMovement(registration, channel, { value });
  const describe = isStop ? stop : ACTIONS[deviceKindOf(registration).name];
  const words = isEmpty(action, target) ? '' : describe(facts);
  if (typeof words !== 'string') return words;
  return { text: words || i18n.t('sceneBuilder.nothingChosen'), hasWarning: words === '' };
}
