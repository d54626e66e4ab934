import { expect, it, vi } from 'vitest';
import { nextRun } from '../../cloud/calendar';
import { fires } from '../../cloud/conditions';
import { OPERATORS } from '../../cloud/records';
import { control, openCloud, openLine, OWNER, part } from '../../cloud/testClient';
import { createLiveHome } from '../core/family/liveHome';
import { deviceKindOf } from '../core/model/deviceKinds';
import { isPlainRecord } from '../core/model/records';
import type { PlainRecord, Registration } from '../core/model/types';
import '../devices/host/mergeRules';
import {
  buildDoorbellSceneCondition,
  DOORBELL_SCENE_EVENTS,
  doorbellSceneEventId,
} from '../devices/special/doorbell/doorbellModel';
import type { DatapointValue, ModbusDatapoint } from '../devices/special/gateway/model/datapoint';
import { gatewayInventoryOf, gatewayModelOf } from '../devices/special/gateway/model/inventory';
import { reconcileGatewaySnapshot } from '../devices/special/gateway/model/snapshot';
import { i18n } from '../i18n/i18n';
import { localeStore } from '../i18n/localeStore';
import { conditionOf, startCondition, withProperty } from './editors/condition/conditionChoice';
import {
  commandFor,
  isActionPoint,
  isConditionPoint,
  isSwitched,
  isWorded,
  operatorsFor,
  targetFor,
} from './editors/gateway/datapointChoice';
import {
  type ActionChoice,
  type ActionPlan,
  answered,
  answerOf,
  chosenCommand,
  openedWith,
  type Question,
} from './editors/output/actionChoice';
import { ACTION_PLANS } from './editors/output/actionPlans';
import { type ActionSubmission, actionSentence } from './editors/sceneForm';
import { sceneActionDescription } from './model/actionTexts';
import { comparisonText } from './model/comparisons';
import { datapointLosses } from './model/datapointLosses';
import { getNextSceneRun } from './model/nextRun';
import { readScene, type SceneCondition, type SceneValue } from './model/scene';
import {
  channelsOfDraft,
  type DeviceTrigger,
  EMPTY_DRAFT,
  fromScene,
  type SceneAction,
  type SceneDraft,
} from './model/sceneDraft';
import { toCreatePayload, toUpdatePayload } from './model/sceneRequests';
import { findSceneTargets, type SceneChannel, sceneChannelsOf } from './model/sceneTargets';
import { triggerPropertiesFor } from './model/triggerProperties';
import { conditionDescription, conditionSentence } from './model/triggerTexts';

/*
 * Whatever someone chooses in the forms of a scene: the row says the same as the form, in both
 * languages; the service keeps it so, the form opens with it again, and the device does it.
 */

vi.mock('../platform/buildSettings');
vi.mock('../platform/dataStore');
vi.mock('../platform/network');
vi.mock('../platform/randomId');
vi.mock('../platform/secureStore');

const cloud = await openCloud();
vi.stubEnv('TEST_SERVER', cloud.url);

const { familyApi } = await import('../core/api/endpoints/familyApi');
const { sceneApi } = await import('../core/api/endpoints/sceneApi');
const { userApi } = await import('../core/api/endpoints/userApi');
const { sessionStore } = await import('../core/session/sessionStore');

const login = await userApi.login({
  ...OWNER,
  app_id: 'scenes',
  device_name: 'Test device',
  app_version: '5.7.6',
  platform: 'android',
});
const token = String(part(login.data, 'token'));
await sessionStore.signIn(token, login.sessionGeneration);
const line = await openLine(cloud, token);

/** Changes the datapoints of the gateway, as an installer does. */
const install = (data: Record<number, PlainRecord>) =>
  control(cloud, 'PATCH', '/devices/34', { data });

const valueName = (value: number, label: string) => ({ value, label, icon: '', color: '' });
await install({
  3: { options: [valueName(0, 'Closed'), valueName(100, 'Open')] },
  13: { enabled: true, title: 'Machine', value: 'Running' },
  14: { enabled: true, title: 'Fault', value: '0' },
});

async function readHome(pk: number) {
  const reply = await familyApi.getFamilyDeep(pk);
  if (!reply.ok) throw new Error(`Home ${pk} cannot be read`);
  return reply.data;
}
const homes = [await readHome(1), await readHome(2)];

const seeded: { name: string; raw: unknown }[] = [];
for (const [home, page] of [
  [1, 1],
  [1, 2],
  [2, 1],
] as const) {
  const results = part((await sceneApi.getSceneList(home, page)).data, 'results');
  for (const raw of Array.isArray(results) ? results : []) {
    seeded.push({ name: `${home}: ${String(part(raw, 'name'))}`, raw });
  }
}

const OLD_WING = 10;
/** Devices of every kind. In the old wing nothing works as it should. */
const devices = homes.flatMap((home) =>
  home.zones
    .filter(({ pk }) => pk !== OLD_WING)
    .flatMap(({ registrations }) => registrations)
    .map((registration) => ({
      name: registration.name,
      kind: deviceKindOf(registration).name,
      home,
      registration,
      channels: sceneChannelsOf(registration),
    })),
);
type Installed = (typeof devices)[number];

function only(kind: Installed['kind']): Installed & { channel: SceneChannel } {
  const device = devices.find((each) => each.kind === kind);
  const channel = device?.channels[0];
  if (!device || !channel) throw new Error(`The seed has no ${kind}`);
  return { ...device, channel };
}

/** The same words in both languages. */
const inBoth = (write: () => string) =>
  (['fa', 'en'] as const).map((language) => {
    localeStore.setLocale(language);
    return write();
  });

/** The scene as a phone reads it that has not made it. */
async function store({ home, channels }: Installed, parts: Partial<SceneDraft>) {
  const targets = findSceneTargets(
    home,
    channels.map(({ pk }) => pk),
  );
  const draft = { ...EMPTY_DRAFT, name: 'Test', active: false, ...parts };
  const reply = await sceneApi.createScene(toCreatePayload(draft, home.pk, targets));
  const scene = readScene(reply.data);
  if (!scene) throw new Error(`The service refuses ${JSON.stringify(parts)}`);
  return { pk: scene.pk, ...fromScene(scene) };
}

/** Stores what a form has handed on: the row says the same, and the device does it. */
async function storeAction(device: Installed, submission: ActionSubmission) {
  const { registration } = device;
  const { channel, value = null, data = {} } = submission;
  const chosen = { id: '1', channelPk: channel.pk, value, data };
  const { pk, actions } = await store(device, { actions: [chosen] });
  const [action] = actions;
  if (!action) throw new Error('The service has kept no action');
  const said = inBoth(() => actionSentence(submission, registration));
  const target = { registration, channel };
  const listed = inBoth(() => sceneActionDescription(action, target).text);
  expect(listed).toEqual(said);
  // Nobody reports on a command that holds nothing.
  const isEmpty = said.includes(i18n.t('sceneBuilder.nothingChosen'));
  return { action, state: isEmpty ? null : await run(pk, registration, channel) };
}

/** What the channel reports once the scene ran; null for a device that takes nothing now. */
async function run(pk: unknown, { device }: Registration, channel: SceneChannel) {
  if (!device.is_online || device.needs_firmware_update) return null;
  line.unread();
  line.send({ command: 'launch_scene', pk });
  const channels = part(await line.next('new_state'), 'registration', 'device', 'channels');
  const told = Array.isArray(channels) && channels.find((each) => part(each, 'pk') === channel.pk);
  const state = part(told, 'data');
  if (!isPlainRecord(state)) throw new Error('Another output has changed');
  return state;
}

const COLOR = { red: 10, green: 20, blue: 30, brightness: 40 };

function answersTo(question: Question) {
  if (question.ask === 'choice') return question.options.map(({ value }) => value);
  if (question.ask === 'quantity') return [question.min + 1, question.max];
  return question.ask === 'color' ? [COLOR] : [0, 600];
}

/** One choice for each answer, also to the questions that follow from another answer. */
function choicesOf(plan: ActionPlan, channel: SceneChannel): ActionChoice[] {
  const from = (choice: ActionChoice, known: readonly string[]): ActionChoice[] => {
    const questions = plan.questions(choice, channel);
    const fields = questions.map(({ field }) => field);
    return questions
      .filter(({ field }) => !known.includes(field))
      .flatMap((question) =>
        answersTo(question).flatMap((answer) => {
          const next = answered(choice, question.field, answer);
          return [next, ...from(next, fields)];
        }),
      );
  };
  return from(openedWith(plan, null), []);
}

const PLANS: Partial<Record<string, ActionPlan>> = ACTION_PLANS;
const planned = devices.flatMap((device) => {
  const plan = PLANS[device.kind];
  return plan ? [{ name: device.name, device, plan }] : [];
});

it.each(planned)('"$name" does what the form and the row say', async ({ device, plan }) => {
  for (const channel of device.channels) {
    for (const choice of choicesOf(plan, channel)) {
      const command = chosenCommand(plan, choice);
      if (!command) throw new Error('The form accepts nothing');
      const { action, state } = await storeAction(device, { channel, ...command });
      const reopened = openedWith(plan, action);
      expect(chosenCommand(plan, reopened)).toEqual({ value: action.value, data: action.data });
      for (const { field } of plan.questions(choice, channel)) {
        expect([field, answerOf(reopened, field)]).toEqual([field, answerOf(choice, field)]);
      }
      if (!state) continue;
      // The time until it turns off is not reported.
      const { duration: _, ...told }: PlainRecord = { ...command.data };
      if ('value' in state) told['value'] = command.value;
      for (const [key, set] of Object.entries(told)) {
        expect([key, Number(state[key])]).toEqual([key, Number(set)]);
      }
    }
  }
});

/** What older apps stored, where it was more than a value: also what nobody was asked for. */
const OLD_ACTIONS: Partial<Record<string, readonly Pick<SceneAction, 'value' | 'data'>[]>> = {
  taviroPlug: [{ value: 1, data: { duration: 600 } }],
  cooler: [{ value: null, data: { pump: 1, fan: 2 } }],
  thermostat: [{ value: 0, data: { fan: 3, mode: 1, dtemp: 12 } }],
  boiler: [
    { power: true, summer_winter: true },
    { power: true, summer_winter: false },
    { power: false, summer_winter: true },
  ].map((state) => ({ value: 0, data: { ...state, dtemp_water: 41, dtemp_radiator: 61 } })),
  rgbStrip: [0, 1].map((value) => ({ value, data: COLOR })),
  slm: [0, 1].map((value) => ({ value, data: { sensitivity: 120 } })),
  singleDimmer: [0, 1].map((value) => ({ value, data: { brightness: 30 } })),
  irRemote: [{ value: 0, data: { pairing: 0, channel: 3 } }],
  rfRemote: [{ value: 0, data: { pairing: 0, channel: 3 } }],
  hotel: [{ value: 0, data: { switch_ch2: 1 } }],
  quenda: [{ value: 0, data: { switch_ch2: 0 } }],
};

/** The action without one of its fields, each in turn. `pairing` says nothing: it is always 0. */
function withGaps({ value, data }: Pick<SceneAction, 'value' | 'data'>) {
  const keys = Object.keys(data).filter((key) => key !== 'pairing');
  return [
    { gap: 'value', action: { value: null, data } },
    ...keys.map((gap) => {
      const { [gap]: _, ...rest } = data;
      return { gap, action: { value, data: rest } };
    }),
  ];
}

it.each(planned)('"$name" shows and says what older apps stored, and no more', async (known) => {
  const { device, plan } = known;
  const { registration, channels } = device;
  const channel = channels[0]!;
  const describe = (action: Pick<SceneAction, 'value' | 'data'>) =>
    inBoth(() => actionSentence({ channel, ...action }, registration));
  for (const full of OLD_ACTIONS[device.kind] ?? [{ value: 1, data: {} }]) {
    for (const { gap, action: old } of [{ gap: '', action: full }, ...withGaps(full)]) {
      const { action, state } = await storeAction(device, { channel, ...old });
      const opened = openedWith(plan, action);
      // Whoever only looks at the form changes nothing, and whoever changes an answer only that.
      expect(chosenCommand(plan, opened)).toEqual({ value: action.value, data: action.data });
      const touched = chosenCommand(plan, { value: opened.value, data: opened.data });
      expect(action.data).toMatchObject(touched?.data ?? {});
      if (touched && 'value' in channel.data) expect(touched.value).toBe(action.value);
      for (const text of describe(old)) expect(text).not.toMatch(/—%|undefined|NaN|null/);
      // No field is obeyed without a word.
      if (gap in full.data) expect([gap, describe(old)]).not.toEqual([gap, describe(full)]);
      for (const [key, set] of Object.entries(state ? old.data : {})) {
        if (key !== 'duration') expect([key, Number(state?.[key])]).toEqual([key, Number(set)]);
      }
    }
  }
});

it.each<[kind: Installed['kind'], data: PlainRecord, reported: PlainRecord]>([
  ['soravel', { action: 'send', curtain: 1, command: 'down' }, { curtain: 1, command: 'down' }],
  ['doorbell', { action: 'ring' }, { ringing: true }],
])('a "%s" does what the form and the row say', async (kind, data, reported) => {
  const { channel, ...device } = only(kind);
  const { action, state } = await storeAction(device, { channel, data });
  expect(action.data).toEqual(data);
  expect(state).toMatchObject(reported);
});

const plant = only('modbus');
const points = gatewayModelOf(plant.registration).points.map((point) => {
  const channel = plant.channels.find(({ pk }) => pk === point.channelPk);
  if (!channel) throw new Error('The datapoint has no channel');
  return { title: point.title, point, channel };
});

/** What can stand in the form of the datapoint. */
function draftsFor(point: ModbusDatapoint): DatapointValue[] {
  if (isSwitched(point)) return [true, false];
  const { widget, options, minimum = 0 } = point;
  const typed = isWorded(point) ? ['Stopped', '7'] : [String(Number(minimum) + 1), '2.25'];
  return [...options.map(({ value }) => value), ...(widget === 'select' ? [] : typed)];
}

it.each(points.filter(({ point }) => isActionPoint(point)))(
  'a gateway sets "$title" as the form and the row say',
  async ({ point, channel }) => {
    const commands = draftsFor(point).flatMap((draft) => commandFor(point, draft) ?? []);
    expect(commands).not.toEqual([]);
    for (const command of commands) {
      const { action, state } = await storeAction(plant, { channel, data: { ...command } });
      expect(action.data).toEqual(command);
      if ('value' in command) expect(String(state?.['value'])).toBe(String(command.value));
    }
  },
);

/** What the words of a comparison promise to whoever reads them. */
const PROMISES: Readonly<Partial<Record<string, (a: SceneValue, b: SceneValue) => boolean>>> = {
  'برابر با': (a, b) => a === b,
  'نابرابر با': (a, b) => a !== b,
  'بیشتر از': (a, b) => a > b,
  'کمتر از': (a, b) => a < b,
  حداقل: (a, b) => a >= b,
  حداکثر: (a, b) => a <= b,
};

function valuesAround(val: SceneValue): SceneValue[] {
  if (typeof val === 'number') return [val - 1, val, val + 1];
  return typeof val === 'string' ? [val, `${val}0`] : [val, !val];
}

/** Stores what a form has handed on: the row says the same, and the service waits for that. */
async function storeCondition(
  device: Installed,
  channel: SceneChannel,
  condition: SceneCondition,
): Promise<DeviceTrigger> {
  const target = { registration: device.registration, channel };
  const chosen = { id: '1', kind: 'device_state', channelPk: channel.pk, condition } as const;
  const [trigger] = (await store(device, { triggers: [chosen] })).triggers;
  if (trigger?.kind !== 'device_state') throw new Error('The service has kept no condition');
  expect(trigger.condition).toEqual(condition);
  const said = inBoth(() => conditionSentence(condition, target));
  const listed = inBoth(
    () =>
      `${i18n.t('triggerGuide.summaryPrefix')} ${conditionDescription(trigger.condition, target).text}`,
  );
  expect(listed).toEqual(said);

  const { key, val } = condition;
  const op = OPERATORS.find((known) => known === condition.op);
  localeStore.setLocale('fa');
  const promise = PROMISES[comparisonText(condition.op)];
  if (!op || !promise) throw new Error(`Nobody knows what ${condition.op} means`);
  // A doorbell tells events, and no states to compare.
  for (const reported of key.endsWith('_event') ? [] : valuesAround(val)) {
    const now = { ...channel.data, [key]: reported, online: true, quality: 1 };
    const starts = fires({ ...condition, op }, {}, now);
    expect([op, val, reported, starts]).toEqual([op, val, reported, promise(reported, val)]);
  }
  return trigger;
}

/** The first three report nothing to wait for, and the others have forms of their own. */
const NOT_COMPARED = ['bridge', 'rfRemote', 'soravel', 'doorbell', 'modbus'];
const compared = devices.filter(
  ({ kind, registration }) =>
    !NOT_COMPARED.includes(kind) && registration.device.device_type !== 'WEBSOCKET',
);

it.each(compared)('"$name" starts a scene when the form and the row say', async (device) => {
  for (const channel of device.channels) {
    for (const property of triggerPropertiesFor(device.kind, channel.index)) {
      expect(Object.keys(channel.data)).toContain(property.key);
      const first = withProperty(property);
      const vals =
        property.type === 'number' ? [first.val] : property.options.map(({ val }) => val);
      // Some scenes were stored with one that is not offered.
      for (const op of new Set([...property.ops, '!='])) {
        for (const val of vals) {
          const condition = conditionOf({ ...first, op, val });
          if (!condition) throw new Error('The form accepts nothing');
          const trigger = await storeCondition(device, channel, condition);
          expect(conditionOf(startCondition(device.registration, trigger))).toEqual(condition);
        }
      }
    }
  }
});

it.each(points.filter(({ point }) => isConditionPoint(point)))(
  'a gateway starts a scene when the form and the row say of "$title"',
  async ({ point, channel }) => {
    const { datapointId: datapoint_id, revision } = point;
    for (const draft of [point.value, ...draftsFor(point)]) {
      // A counter has no fractions.
      if (typeof point.value === 'string' && draft === '2.25') continue;
      const val = targetFor(point, draft);
      if (val === null) throw new Error(`The form does not take ${draft}`);
      for (const op of operatorsFor(point)) {
        const condition = { key: 'value', op, val, datapoint_id, revision: Number(revision) };
        const { condition: kept } = await storeCondition(plant, channel, condition);
        expect(targetFor(point, kept.val)).toBe(val);
      }
    }
  },
);

it.each(DOORBELL_SCENE_EVENTS)('a doorbell starts a scene by "$id"', async ({ id }) => {
  const { channel, ...bell } = only('doorbell');
  const { condition } = await storeCondition(bell, channel, buildDoorbellSceneCondition(id));
  expect(doorbellSceneEventId(condition)).toBe(id);
  const event = { ...condition, op: '==' } as const;
  expect(fires(event, {}, id === 'ring' ? { ringing: true } : { mode: id })).toBe(true);
});

it.each(seeded)('the scene "$name" stays the same when its forms are only looked at', ({ raw }) => {
  const scene = readScene(raw);
  const home = homes.find(({ pk }) => pk === scene?.familyPK);
  if (!scene || !home) throw new Error('The scene cannot be read');
  const draft = fromScene(scene);
  const targets = findSceneTargets(home, channelsOfDraft(draft));
  const seen: SceneDraft = {
    ...draft,
    triggers: draft.triggers.map((trigger) => {
      const target = trigger.kind === 'device_state' && targets[trigger.channelPk];
      if (trigger.kind === 'time' || !target) return trigger;
      if (deviceKindOf(target.registration).name === 'modbus') return trigger;
      const condition = conditionOf(startCondition(target.registration, trigger));
      return condition ? { ...trigger, condition } : trigger;
    }),
    actions: draft.actions.map((action) => {
      const target = targets[action.channelPk];
      const plan = target && PLANS[deviceKindOf(target.registration).name];
      return plan ? { ...action, ...chosenCommand(plan, openedWith(plan, action)) } : action;
    }),
  };
  const { add_moments, add_conditions, add_actions } = toUpdatePayload(seen, scene, targets);
  const stored = (name: string) => {
    const entries = part(raw, name);
    return Array.isArray(entries) ? entries.map(({ pk: _, ...entry }: PlainRecord) => entry) : [];
  };
  expect(add_moments).toEqual(stored('moments'));
  expect(add_conditions).toEqual(stored('conditions'));
  expect(add_actions).toEqual(stored('actions'));
});

it('a scene runs next when its card says', () => {
  const DAY = 86_400_000;
  for (const repeat of [1, 2, 3, 4, 5] as const) {
    for (const time of ['2024-02-29T23:30:00+03:30', '2026-01-31T00:15:00-02:00']) {
      for (
        let now = Date.parse(time) - DAY;
        now < Date.parse(time) + 900 * DAY;
        now += 13.7 * DAY
      ) {
        const told = getNextSceneRun([{ time, repeat }], now)?.at ?? null;
        expect([time, repeat, told]).toEqual([time, repeat, nextRun({ pk: 1, time, repeat }, now)]);
      }
    }
  }
});

it('an installer changes the datapoints of a scene: its row and its card say so at the next reading', async () => {
  const scene = readScene(seeded.find(({ name }) => name === '2: Hot supply')?.raw);
  const [watched] = scene?.conditions ?? [];
  const [driven] = scene?.actions ?? [];
  if (!scene || !watched || !driven) throw new Error('The seed has lost its scene');
  const checked = createLiveHome();
  const unchecked = createLiveHome();
  async function read() {
    for (const home of [checked, unchecked]) {
      home.takeHome(await readHome(2), home.moment());
      home.show({ isShown: true, isConfirmed: true });
    }
  }
  /** What is told of the trigger, of the action and on the card. */
  const told = () =>
    [checked, unchecked].map((home) => {
      const { family } = home.getSnapshot();
      const targets = findSceneTargets(family, [watched.channel, driven.channel]);
      const [trigger, pump] = [targets[watched.channel], targets[driven.channel]];
      if (!trigger || !pump) throw new Error('A channel has gone');
      return [
        conditionDescription(watched.condition, trigger).hasWarning,
        sceneActionDescription({ id: '', channelPk: 0, value: 1, data: driven.data }, pump)
          .hasWarning,
        ...datapointLosses(scene, family),
      ];
    });
  await read();
  checked.change(34, (held) => reconcileGatewaySnapshot(held, held, new Set()) ?? held);
  expect(gatewayInventoryOf(checked.device(34)!).epoch).toBe(1);
  expect(told()).toEqual([
    [false, false],
    [false, false],
  ]);

  await install({ 0: { title: 'Feed' } });
  await read();
  const triggerLost = [true, false, 'scenes.triggerLost'];
  expect(told()).toEqual([triggerLost, triggerLost]);

  await install({ 2: { enabled: false } });
  await read();
  const bothLost = [true, true, 'scenes.triggerLost', 'scenes.actionLost'];
  expect(told()).toEqual([bothLost, bothLost]);

  await install({ 2: { enabled: true, title: 'Fan', widget: 'boolean', writable: true } });
  await read();
  expect(told()).toEqual([bothLost, bothLost]);
});
