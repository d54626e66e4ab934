import {
  type DeviceKindName,
  NOISE_LIMIT,
  THERMOSTAT_TARGET,
} from '../../../core/model/deviceKinds';
import type { PlainRecord } from '../../../core/model/types';
import { wcChannelLayoutValid } from '../../../devices/commands/deviceCommandBuilder';
import { BOILER_TARGETS, type BoilerTarget } from '../../../devices/types/boiler/boilerState';
import { coolerSceneDesiredState } from '../../../devices/types/cooler/coolerState';
import { readHotelState } from '../../../devices/types/hotel/hotelState';
import {
  IR_REMOTE_COMMANDS,
  remoteCommandPatch,
  type RemoteKey,
  RF_REMOTE_GROUPS,
} from '../../../devices/types/remote/remoteKeys';
import { i18n, type PlainTextKey } from '../../../i18n/i18n';
import { localizeDigits } from '../../../i18n/digits';
import { DRYER_LEVELS } from '../../model/actionTexts';
import { hotelSwitchOf } from '../../model/sceneDraft';
import type { SceneSegmentOption } from '../kit/SceneSegmented';
import type { ActionPlan, Question } from './actionChoice';

type Icon = SceneSegmentOption<number>['icon'];

/** These words also stand in the middle of sentences. */
const asLabel = (words: string) => words.charAt(0).toUpperCase() + words.slice(1);

const option = <Value extends number | boolean>(
  value: Value,
  label: PlainTextKey,
  icon: Icon,
  iconType?: 'MaterialCommunityIcons',
): SceneSegmentOption<Value> => ({ value, label: asLabel(i18n.t(label)), icon, iconType });

const community = <Value extends number | boolean>(value: Value, label: PlainTextKey, icon: Icon) =>
  option(value, label, icon, 'MaterialCommunityIcons');

const valueChoice = (
  options: SceneSegmentOption<number>[],
  title: PlainTextKey = 'triggerGuide.valueLabel',
): Question => ({ ask: 'choice', title, field: 'value', options });

const onOrOff = () => [
  option(1, 'triggerGuide.opt.on', 'power'),
  option(0, 'triggerGuide.opt.off', 'power-off'),
];

/** For kinds whose answers stand in `data`: their `value` means nothing. */
const NO_VALUE = 0;

const output: ActionPlan = {
  hasOutputs: true,
  first: { value: 0, data: {} },
  questions: () => [valueChoice(onOrOff())],
};

/** The second output only gives pulses. */
const wcSwitch: ActionPlan = {
  ...output,
  isUsable: wcChannelLayoutValid,
  valueOfNewOutput: (index) => (index === 1 ? 1 : undefined),
  questions: (_choice, { index }) => [
    valueChoice(
      index === 1
        ? [
            community(1, 'home.wcPulseTrigger', 'gesture-tap'),
            option(0, 'home.wcPulseCancel', 'stop'),
          ]
        : onOrOff(),
    ),
  ],
};

const plug: ActionPlan = {
  first: { value: 0, data: { duration: 0 } },
  // Without a duration it stays on.
  read: ({ value, data }) => ({ value, data: { duration: 0, ...data } }),
  questions: ({ value }) => [
    valueChoice([
      community(1, 'triggerGuide.opt.on', 'power-plug'),
      community(0, 'triggerGuide.opt.off', 'power-plug-off'),
    ]),
    ...(value === 1
      ? [{ ask: 'duration', title: 'actionGuide.plugTimerLabel', field: 'duration' } as const]
      : []),
  ],
  finish: ({ value, data }) => ({ value, data: value === 1 && data['duration'] ? data : {} }),
};

type Way = readonly [label: PlainTextKey, icon: Icon, iconType?: 'MaterialCommunityIcons'];
const OPEN: Way = ['triggerGuide.opt.open', 'arrow-upward'];
const CLOSED: Way = ['triggerGuide.opt.closed', 'arrow-downward'];
const UP: Way = ['actionGuide.directionUp', 'arrow-upward'];
const DOWN: Way = ['actionGuide.directionDown', 'arrow-downward'];
const LEFT: Way = ['public.left', 'arrow-left', 'MaterialCommunityIcons'];
const RIGHT: Way = ['public.right', 'arrow-right', 'MaterialCommunityIcons'];

/** A curtain goes all the way: a scene does not stop it. */
const curtain = (waysOf: (index: number) => readonly [Way, Way]): ActionPlan => ({
  hasOutputs: true,
  first: { value: 1, data: {} },
  questions: (_choice, { index }) => {
    const [first, second] = waysOf(index);
    return [valueChoice([option(1, ...first), option(2, ...second)])];
  },
});
const upAndDown = curtain(() => [UP, DOWN]);
const sideways = curtain(() => [LEFT, RIGHT]);

/** Two lamps, and a curtain on the third output. */
const wcCurtain: ActionPlan = {
  hasOutputs: true,
  valueOfNewOutput: () => 1,
  first: { value: 1, data: {} },
  questions: (_choice, { index }) => [
    valueChoice(
      index === 2
        ? [
            community(1, 'triggerGuide.opt.open', 'arrow-left'),
            community(2, 'triggerGuide.opt.closed', 'arrow-right'),
          ]
        : onOrOff(),
    ),
  ],
};

const dryer: ActionPlan = {
  first: { value: 0, data: {} },
  questions: () => [
    valueChoice(
      DRYER_LEVELS.map((label, level) =>
        community(level, label, level === 0 ? 'power-off' : 'tumble-dryer'),
      ),
      'triggerGuide.prop.level',
    ),
  ],
};

const fanSpeed = (n: number) => ({
  value: n,
  label: asLabel(i18n.t('actionGuide.thermFanSpeed', { n: localizeDigits(n) })),
  iconType: 'MaterialCommunityIcons' as const,
});

const thermostat: ActionPlan = {
  first: { value: NO_VALUE, data: { fan: 0, mode: 0, dtemp: 24 } },
  questions: () => [
    {
      ask: 'quantity',
      title: 'triggerGuide.prop.dtemp',
      field: 'dtemp',
      min: THERMOSTAT_TARGET.reportedMin,
      max: THERMOSTAT_TARGET.max,
      unit: '°C',
      by: 'steps',
    },
    {
      ask: 'choice',
      title: 'triggerGuide.prop.mode',
      field: 'mode',
      options: [
        option(0, 'actionGuide.thermModeCool', 'ac-unit'),
        option(1, 'actionGuide.thermModeHeat', 'wb-sunny'),
      ],
    },
    {
      ask: 'choice',
      title: 'triggerGuide.prop.fan',
      field: 'fan',
      options: [
        community(0, 'actionGuide.thermFanOff', 'fan-off'),
        { ...fanSpeed(1), icon: 'fan-speed-1' },
        { ...fanSpeed(2), icon: 'fan-speed-2' },
        { ...fanSpeed(3), icon: 'fan-speed-3' },
        community(4, 'actionGuide.thermFanAuto', 'fan-auto'),
      ],
    },
  ],
};

/** A stored action of the time before pump and fan were told apart starts with nothing chosen. */
const cooler: ActionPlan = {
  unanswered: 'sceneBuilder.coolerChooseExplicitState',
  first: { value: null, data: { pump: 0, fan: 0 } },
  read: (stored) => ({ value: null, data: { ...coolerSceneDesiredState(stored) } }),
  questions: () => [
    {
      ask: 'choice',
      title: 'triggerGuide.prop.pump',
      field: 'pump',
      options: [
        community(1, 'triggerGuide.opt.on', 'water'),
        community(0, 'triggerGuide.opt.off', 'water-off'),
      ],
    },
    {
      ask: 'choice',
      title: 'triggerGuide.prop.fan',
      field: 'fan',
      options: [
        community(0, 'actionGuide.coolerFanOff', 'fan-off'),
        { ...fanSpeed(1), icon: 'fan-speed-1' },
        { ...fanSpeed(2), icon: 'fan-speed-2' },
      ],
    },
  ],
};

function waterQuestion(title: PlainTextKey, target: BoilerTarget): Question {
  const { key, min, max } = BOILER_TARGETS[target];
  return { ask: 'quantity', title, field: key, min, max, unit: '°C', by: 'both' };
}

function boilerQuestions({ power, summer_winter: isWinter }: PlainRecord): Question[] {
  const questions: Question[] = [
    {
      ask: 'choice',
      title: 'triggerGuide.prop.power',
      field: 'power',
      options: [
        option(true, 'triggerGuide.opt.on', 'power'),
        option(false, 'triggerGuide.opt.off', 'power-off'),
      ],
    },
  ];
  if (power !== undefined && !power) return questions;
  questions.push(
    {
      ask: 'choice',
      title: 'triggerGuide.prop.summer_winter',
      field: 'summer_winter',
      options: [
        option(false, 'triggerGuide.opt.summer', 'wb-sunny'),
        option(true, 'triggerGuide.opt.winter', 'ac-unit'),
      ],
    },
    waterQuestion('home.device.temp_water', 'water'),
  );
  if (isWinter ?? true) {
    questions.push(waterQuestion('home.device.temp_radiator', 'radiator'));
  }
  return questions;
}

const BOILER_FLAGS: readonly string[] = ['power', 'summer_winter'];

/** One that is turned off keeps its season and its temperatures: nobody is asked for them. */
const boiler: ActionPlan = {
  first: {
    value: NO_VALUE,
    data: { power: false, summer_winter: false, dtemp_water: 45, dtemp_radiator: 50 },
  },
  // Boilers take 1 and 0 as well, and some apps have stored them.
  read: ({ value, data }) => ({
    value,
    data: Object.fromEntries(
      Object.entries(data).map(([key, set]) => [
        key,
        BOILER_FLAGS.includes(key) ? Boolean(set) : set,
      ]),
    ),
  }),
  questions: ({ data }) => boilerQuestions(data),
};

const dimmer: ActionPlan = {
  hasOutputs: true,
  first: { value: 0, data: { brightness: 0 } },
  read: ({ value, data }) => ({
    value,
    data: value === null ? {} : value === 0 ? { brightness: 0 } : data,
  }),
  questions: () => [
    {
      ask: 'quantity',
      title: 'triggerGuide.prop.brightness',
      field: 'brightness',
      min: 0,
      max: 100,
      unit: '%',
      by: 'slider',
    },
  ],
  finish({ value, data }) {
    // Without a brightness, the lamp has its own again when somebody turns it on.
    if (data['brightness'] === undefined) return value === null ? null : { value, data: {} };
    const brightness = Math.round(Number(data['brightness']));
    return brightness > 0 ? { value: 1, data: { brightness } } : { value: 0, data: {} };
  },
};

/** One that is turned off keeps its colour. */
const rgbStrip: ActionPlan = {
  instructions: 'actionGuide.rgbInstructions',
  first: { value: 1, data: { red: 255, green: 255, blue: 255, brightness: 100 } },
  questions: ({ value }) => [
    { ask: 'choice', field: 'value', options: onOrOff() },
    ...(value === 0 ? [] : [{ ask: 'color', field: 'data' } as const]),
  ],
};

/** Sends one of the codes that a remote has learned. */
const remote = (keys: readonly RemoteKey[]): ActionPlan => ({
  instructions: 'actionGuide.remoteInstructions',
  first: { value: NO_VALUE, data: { channel: 1 } },
  questions: () => [
    {
      ask: 'choice',
      title: 'sceneBuilder.selectChannel',
      field: 'channel',
      columns: 6,
      options: keys.map(({ slot, label, icon }) => {
        const ch = localizeDigits(slot);
        const summary = i18n.t('actionGuide.remoteSummary', { ch });
        return {
          value: slot,
          label: ch,
          accessibilityLabel: `${i18n.t(label)}, ${summary}`,
          icon,
          iconType: 'MaterialCommunityIcons',
        };
      }),
    },
  ],
  finish: ({ data: { channel } }) =>
    channel === undefined
      ? null
      : { value: NO_VALUE, data: remoteCommandPatch({ slot: Number(channel) }, false) },
});

/** Switches one light of a room. Another light of the room is another action. */
const hotel: ActionPlan = {
  instructions: 'actionGuide.hotelInstructions',
  first: { value: NO_VALUE, data: { light: 'switch_ch1', isOn: true } },
  read({ value, data }) {
    const light = hotelSwitchOf(data);
    return { value, data: light ? { light, isOn: Boolean(data[light]) } : {} };
  },
  questions: ({ data: chosen }, { data }) => [
    {
      ask: 'choice',
      title: 'home.device.lights',
      field: 'light',
      options: readHotelState(data).lights.map(({ key, isBedside }, at) => {
        const number = localizeDigits(at + 1);
        const icon = isBedside ? 'bed' : 'lightbulb';
        return {
          value: key,
          label: number,
          accessibilityLabel: `${i18n.t('home.device.lights')} ${number}`,
          icon: chosen['isOn'] && chosen['light'] === key ? icon : `${icon}-outline`,
          iconType: 'MaterialCommunityIcons',
        };
      }),
    },
    {
      ask: 'choice',
      field: 'isOn',
      options: [
        option(true, 'triggerGuide.opt.on', 'power'),
        option(false, 'triggerGuide.opt.off', 'power-off'),
      ],
    },
  ],
  finish: ({ data: { light, isOn } }) =>
    typeof light === 'string' && isOn !== undefined
      ? { value: NO_VALUE, data: { [light]: isOn ? 1 : 0 } }
      : null,
};

/** One that is turned off keeps its limit. */
const slm: ActionPlan = {
  first: { value: 1, data: { sensitivity: 60 } },
  questions: ({ value }) => [
    valueChoice(
      [
        community(1, 'triggerGuide.opt.on', 'waveform'),
        community(0, 'triggerGuide.opt.off', 'waveform'),
      ],
      'triggerGuide.prop.value',
    ),
    ...(value === 0 ? [] : [NOISE_QUESTION]),
  ],
};

const NOISE_QUESTION: Question = {
  ask: 'quantity',
  title: 'triggerGuide.prop.sensitivity',
  field: 'sensitivity',
  ...NOISE_LIMIT,
  unit: ' dB',
  by: 'slider',
};

/** The plans by kind of device. Other kinds have forms of their own. */
export const ACTION_PLANS = {
  plug,
  switch1: output,
  switch2: output,
  switch3: output,
  switch4: output,
  taviroPlug: plug,
  cooler,
  thermostat,
  curtain: curtain(() => [OPEN, CLOSED]),
  rgbStrip,
  slm,
  irRemote: remote([...IR_REMOTE_COMMANDS.media, ...IR_REMOTE_COMMANDS.climate]),
  wcSwitch,
  singleDimmer: dimmer,
  dualDimmer: dimmer,
  svCurtain: upAndDown,
  dvCurtain: upAndDown,
  // The first one runs the other way round.
  ambrelCurtain: curtain((index) => (index === 0 ? [RIGHT, LEFT] : [UP, DOWN])),
  relayBox: output,
  shCurtain: sideways,
  dhCurtain: sideways,
  // Scenes reach the first six remotes of the seven.
  rfRemote: remote(RF_REMOTE_GROUPS.slice(0, 6).flat()),
  boiler,
  wcCurtain,
  hotel,
  dryer,
  quenda: hotel,
} as const satisfies Partial<Record<DeviceKindName, ActionPlan>>;
