import { type DeviceKindName, deviceKindOf } from '../../core/model/deviceKinds';
import type { PlainRecord } from '../../core/model/types';
import { isWcPulse } from '../../devices/commands/deviceCommandBuilder';
import { isDoorbellSceneRingAction } from '../../devices/special/doorbell/doorbellModel';
import { coolerSceneDesiredState } from '../../devices/types/cooler/coolerState';
import { localizeNumber } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { soravelActionDescription } from './soravelTexts';
import { gatewayActionDescription } from './gatewayTexts';
import { hotelSwitchOf, type SceneAction } from './sceneDraft';
import { sceneChannelLabel, type SceneTarget } from './sceneTargets';
import { type Description, joinParts } from './textParts';

/** What an action is described by. */
interface Facts {
  /** The channel's name. */
  channel: string;
  index: number;
  value: unknown;
  isOn: boolean;
  data: PlainRecord;
  action: SceneAction;
  target: SceneTarget;
}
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

const dimmer: Describe = (facts) =>
  facts.isOn
    ? i18n.t('actionGuide.dimmerSummaryOn', {
        gang: facts.channel,
        brightness: quantity(facts.data.brightness),
      })
    : output(facts);

const upOrDown: Describe = ({ isOn, channel }) =>
  i18n.t(`actionGuide.curtainSummary${isOn ? 'Up' : 'Down'}`, { curtain: channel });

const sideways =
  (first: 'Left' | 'Right', second: 'Left' | 'Right'): Describe =>
  ({ isOn, channel }) =>
    i18n.t(`actionGuide.curtainSummary${isOn ? first : second}`, { curtain: channel });

const remote: Describe = ({ data }) =>
  i18n.t('actionGuide.remoteSummary', { ch: quantity(data.channel ?? 1) });

const hotel: Describe = ({ data }) => {
  const key = hotelSwitchOf(data);
  return i18n.t(`actionGuide.hotelSummary${key && data[key] ? 'On' : 'Off'}`, {
    no: quantity(key?.replace('switch_ch', '')),
  });
};

const thermostat: Describe = ({ data }) =>
  i18n.t('actionGuide.thermSummary', {
    temp: quantity(data.dtemp),
    mode: i18n.t(`actionGuide.thermMode${data.mode === 1 ? 'Heat' : 'Cool'}`),
    fan: fanText(data.fan),
  });

const boiler: Describe = ({ data }) => {
  if (!data.power) return i18n.t('actionGuide.boilerSummaryOff');
  const water = quantity(data.dtemp_water);
  return data.summer_winter
    ? i18n.t('actionGuide.boilerSummaryWinter', { water, radiator: quantity(data.dtemp_radiator) })
    : i18n.t('actionGuide.boilerSummarySummer', { water });
};

const rgbStrip: Describe = ({ value, data }) =>
  value
    ? i18n.t('actionGuide.rgbSummaryOn', { brightness: quantity(data.brightness) })
    : i18n.t('actionGuide.rgbSummaryOff');

const slm: Describe = ({ value, data }) =>
  value
    ? i18n.t('actionGuide.slmSummaryOn', { sensitivity: quantity(data.sensitivity) })
    : i18n.t('actionGuide.slmSummaryOff');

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

const pulse: Describe = ({ value, channel }) =>
  i18n.t(`sceneBuilder.wcPulse${value === 1 || value === true ? 'Trigger' : 'Cancel'}Summary`, {
    channel,
  });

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

/** What the action does, in one line, and whether someone has to see to it. */
export function sceneActionDescription(action: SceneAction, target: SceneTarget): Description {
  const { registration, channel } = target;
  const { value, data } = action;
  const words = ACTIONS[deviceKindOf(registration).name]({
    channel: sceneChannelLabel(channel),
    index: channel.index,
    value,
    isOn: value === 1,
    data,
    action,
    target,
  });
  return typeof words === 'string' ? { text: words, hasWarning: false } : words;
}
