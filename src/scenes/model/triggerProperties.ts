import { type DeviceKindName, THERMOSTAT_TARGET } from '../../core/model/deviceKinds';
import { localizeDigits } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { triggerGuide } from '../../i18n/texts/en/sceneGuides';
import type { IconName } from '../../ui/text/AppIcon';

/** What a scene can wait for on one channel. */
export type TriggerProperty = NumberProperty | ChoiceProperty;

interface Property {
  /** The key in the channel's data. */
  readonly key: string;
  readonly label: string;
  /** How it can be compared, in the order in which that is offered. */
  readonly ops: readonly string[];
  /** The value that is offered first. */
  readonly default: number;
}

export interface NumberProperty extends Property, NumberRange {
  readonly type: 'number';
}

export interface ChoiceProperty extends Property {
  readonly type: 'choice';
  readonly options: readonly PropertyOption[];
}

export interface PropertyOption {
  readonly val: number;
  readonly label: string;
}

interface NumberRange {
  /** Follows the value directly: it brings its own blank where it needs one. */
  readonly unit: string;
  readonly min: number;
  readonly max: number;
  readonly step: number;
}

const names = triggerGuide.prop;
type PropertyName = keyof typeof names;
type OptionName = Exclude<keyof typeof triggerGuide.opt, 'fanSpeed'>;

const isPropertyName = (key: string): key is PropertyName => Object.hasOwn(names, key);

/** Stored scenes may test what is offered no more. */
export const propertyLabel = (key: string): string =>
  isPropertyName(key) ? i18n.t(`triggerGuide.prop.${key}`) : key;

const number = (
  key: PropertyName,
  unit: string,
  [min, max, step]: [min: number, max: number, step: number],
  first: number,
  label = key,
): NumberProperty => ({
  type: 'number',
  key,
  label: propertyLabel(label),
  ops: ['==', '>', '<', '>=', '<='],
  default: first,
  unit,
  min,
  max,
  step,
});

const choice = (
  key: PropertyName,
  options: readonly PropertyOption[],
  label = key,
): ChoiceProperty => ({
  type: 'choice',
  key,
  label: propertyLabel(label),
  ops: ['=='],
  default: options[0]?.val ?? 0,
  options,
});

const option = (val: number, name: OptionName): PropertyOption => ({
  val,
  label: i18n.t(`triggerGuide.opt.${name}`),
});
const speed = (n: number): PropertyOption => ({
  val: n,
  label: i18n.t('triggerGuide.opt.fanSpeed', { n: localizeDigits(n) }),
});

const onOff = () => [option(1, 'on'), option(0, 'off')];
const yesNo = () => [option(1, 'present'), option(0, 'absent')];

const state = () => [choice('value', onOff())];
const curtain = () => [choice('value', [option(1, 'open'), option(2, 'closed')])];
const dimmer = () => [...state(), number('brightness', '%', [0, 100, 5], 50)];
const roomTemperature = (key: PropertyName, first: number, label = key) =>
  number(key, '°C', [0, 50, 1], first, label);
/** A hotel room. What its guest can call for with two buttons differs between rooms. */
const room = (first: PropertyName, second: PropertyName) => () => [
  choice('fire_alarm', yesNo()),
  choice('ring_dnd', onOff()),
  choice('ring_clean', yesNo(), first),
  choice('ring_laundry', yesNo(), second),
  choice('switch_card', yesNo()),
  roomTemperature('term1_temp', 24),
  roomTemperature('term2_temp', 24),
];

const thermostat = () => [
  roomTemperature('temp', 25, 'roomTemp'),
  number('dtemp', '°C', [THERMOSTAT_TARGET.reportedMin, THERMOSTAT_TARGET.max, 1], 24),
  choice('fan', [option(0, 'fanOff'), speed(1), speed(2), speed(3), option(4, 'fanAuto')]),
  choice('mode', [option(0, 'cool'), option(1, 'heat')]),
];
const cooler = () => [
  choice('pump', onOff()),
  choice('fan', [option(0, 'fanOff'), speed(1), speed(2)]),
];
const meter = () => [
  ...state(),
  number('power', ' W', [0, 5000, 50], 100, 'powerW'),
  number('voltage', ' V', [0, 300, 5], 220),
  number('current', ' A', [0, 60, 1], 5),
];
const boiler = () => [
  choice('power', onOff()),
  number('temp_water', '°C', [0, 90, 5], 45),
  number('temp_radiator', '°C', [0, 90, 5], 45),
  number('pressure', ' bar', [0, 4, 1], 1),
  choice('summer_winter', [option(0, 'summer'), option(1, 'winter')]),
  choice('flame', yesNo()),
  choice('heater', yesNo()),
  choice('tap', yesNo()),
];
const noise = () => [number('noise', ' dB', [0, 120, 5], 60), ...state()];
const climate = () => [roomTemperature('temp', 25), number('humi', '%', [0, 100, 5], 50)];
const level = () => [
  choice(
    'value',
    [option(0, 'lvlOff'), option(1, 'lvl1'), option(2, 'lvl2'), option(3, 'lvl3')],
    'level',
  ),
];

type Watched = readonly [
  icon: IconName,
  /** Made at each call, since their texts follow the language. */
  properties: (channelIndex: number) => TriggerProperty[],
];

/** What a scene can wait for, and the icon of that. What it drives shows the icon of the device's card. */
const WATCHED: Readonly<Record<DeviceKindName, Watched>> = {
  plug: ['power-plug', state],
  switch1: ['lightbulb', state],
  switch2: ['lightbulb', state],
  switch3: ['lightbulb', state],
  switch4: ['lightbulb', state],
  cooler: ['fan', cooler],
  thermostat: ['thermometer', thermostat],
  curtain: ['window-shutter', curtain],
  taviroPlug: ['power-plug', meter],
  rgbStrip: ['led-strip-variant', dimmer],
  slm: ['volume-high', noise],
  irRemote: ['remote', climate],
  // The second output only gives pulses, and has no state.
  wcSwitch: ['lightbulb', (index) => ([0, 2, 3].includes(index) ? state() : [])],
  singleDimmer: ['lightbulb-on', dimmer],
  dualDimmer: ['lightbulb-on', dimmer],
  bridge: ['toggle-switch', state],
  svCurtain: ['window-shutter', curtain],
  dvCurtain: ['window-shutter', curtain],
  ambrelCurtain: ['window-shutter', curtain],
  relayBox: ['power-plug', state],
  shCurtain: ['window-shutter', curtain],
  dhCurtain: ['window-shutter', curtain],
  rfRemote: ['remote', state],
  boiler: ['water-boiler', boiler],
  wcCurtain: ['window-shutter', (index) => (index === 2 ? curtain() : state())],
  hotel: ['bed', room('ring_clean', 'ring_laundry')],
  dryer: ['tumble-dryer', level],
  quenda: ['bed', room('ring_tea', 'ring_coffee')],
  soravel: ['remote', state],
  doorbell: ['doorbell', state],
  modbus: ['server-network', state],
  unknown: ['toggle-switch', state],
};

export const triggerPropertiesFor = (kind: DeviceKindName, channelIndex = 0): TriggerProperty[] =>
  WATCHED[kind][1](channelIndex);

export const triggerIcon = (kind: DeviceKindName): IconName => WATCHED[kind][0];
