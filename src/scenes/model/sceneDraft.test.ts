import { beforeEach, describe, expect, it } from 'vitest';
import { datapoint, datapointID } from '../../devices/special/gateway/fakeGateway';
import { localeStore } from '../../i18n/localeStore';
import { createTarget } from '../fakeTarget';
import { readScene, withActive } from './scene';
import {
  actionTargetKey,
  EMPTY_DRAFT,
  fromScene,
  type SceneAction,
  type SceneDraft,
  sceneDraftFingerprint,
} from './sceneDraft';
import { validate } from './sceneIssues';
import { toCreatePayload, toUpdatePayload } from './sceneRequests';
import type { SceneTarget, SceneTargets } from './sceneTargets';

beforeEach(() => localeStore.setLocale('en'));

const stored = {
  pk: 12,
  name: 'Evening',
  state: 1,
  family: { pk: 3 },
  moments: [{ pk: 1, time: '2026-05-01T18:30:00+03:30', repeat: 2, active: true }],
  conditions: [
    { pk: 2, channel: 100, active: true, condition: { key: 'temp', op: '<', val: 17, junk: 1 } },
  ],
  actions: [{ pk: 5, channel: 100, registration: 7, value: 0, data: { brightness: 0 } }],
};
const read = (changes: object) => readScene({ ...stored, ...changes })!;

describe('the automatic run', () => {
  it.each([
    ['on', {}, true],
    ['off', { state: 2 }, false],
    ['one trigger off', { moments: [{ ...stored.moments[0], active: false }] }, false],
    ['nothing to start it', { moments: [], conditions: null }, false],
  ])('%s', (_what, changes, isActive) => expect(read(changes).isActive).toBe(isActive));

  it('is on again after a switch, though every trigger was stored as off', () => {
    const off = read({ state: 2, moments: [{ ...stored.moments[0], active: false }] });
    expect(withActive(off, true).isActive).toBe(true);
    expect(withActive(read({ moments: [], conditions: [] }), true).isActive).toBe(false);
  });
});

const action = (changes: Partial<SceneAction> = {}): SceneAction => ({
  id: 'a',
  channelPk: 100,
  value: 1,
  data: {},
  ...changes,
});
const targetsOf = (...targets: SceneTarget[]): SceneTargets =>
  Object.fromEntries(targets.map((target) => [target.channel.pk, target]));

describe('what is stored', () => {
  const lamp = targetsOf(createTarget(13));

  it('comes back as it was, all old parts replaced', () => {
    const scene = read({});
    expect(toUpdatePayload(fromScene(scene), scene, lamp)).toEqual({
      name: 'Evening',
      description: '',
      active: true,
      delete_moments: [1],
      delete_conditions: [2],
      delete_actions: [5],
      add_moments: [{ time: '2026-05-01T18:30:00+03:30', repeat: 2, active: true }],
      add_conditions: [
        { channel: 100, condition: { key: 'temp', op: '<', val: 17 }, active: true },
      ],
      // 0 is a value.
      add_actions: [{ channel: 100, registration: 7, value: 0, data: { brightness: 0 } }],
    });
  });

  it.each([
    ['a cooler', 5, { pump: 1, fan: 2 }, { pump: 1, fan: 2 }],
    ['a cooler of old, off', 5, {}, { pump: 0, fan: 0 }],
    ['a curtain group', 28, { curtain: 1 }, { curtain: 1 }],
    ['a doorbell', 29, { action: 'ring' }, { action: 'ring' }],
    ['a gateway', 30, { action: 'trigger' }, { action: 'trigger' }],
  ])('has no value for %s', (_what, type, data, sent) => {
    const draft = { ...EMPTY_DRAFT, actions: [action({ data, value: 0 })] };
    expect(toCreatePayload(draft, 3, targetsOf(createTarget(type))).actions).toEqual([
      { channel: 100, registration: 7, data: sent },
    ]);
  });
});

describe('a change', () => {
  const draft = fromScene(read({}));

  it('is none when the same thing is added again, or its data come in another order', () => {
    const again = fromScene(read({}));
    expect(sceneDraftFingerprint(again)).toBe(sceneDraftFingerprint(draft));
    const [a, b] = [
      { x: 1, y: { z: 1, a: 2 } },
      { y: { a: 2, z: 1 }, x: 1 },
    ].map((data) => sceneDraftFingerprint({ ...EMPTY_DRAFT, actions: [action({ data })] }));
    expect(a).toBe(b);
  });

  it('is another order, value or name', () => {
    const [one, two] = [action(), action({ value: 0 })];
    const prints = [
      { actions: [one, two] },
      { actions: [two, one] },
      { actions: [one] },
      { actions: [two] },
      { name: 'x' },
    ].map((changes) => sceneDraftFingerprint({ ...draft, ...changes }));
    expect(new Set(prints).size).toBe(5);
  });
});

it.each([
  ['a switch', {}, {}, '100'],
  ['one light of a hotel room', {}, { switch_ch2: 1 }, '100:switch_ch2'],
  ['a remote, which collects its codes', { keys: 17 }, {}, null],
])('%s drives the output %s', (_what, kind, data, key) => {
  expect(actionTargetKey(action({ data }), kind)).toBe(key);
});

describe('what keeps a draft from being saved', () => {
  const time = { id: 't', kind: 'time', time: '2026-05-01T18:30:00+03:30', repeat: 2 } as const;
  const over = { ...time, repeat: 1, time: '2020-01-01T08:00:00Z' };
  const watch = (condition = {}) =>
    ({
      id: 'w',
      kind: 'device_state',
      channelPk: 101,
      condition: { key: 'value', op: '==', val: 1, ...condition },
    }) as const;
  const complete: SceneDraft = { ...EMPTY_DRAFT, name: 'x', triggers: [time], actions: [action()] };
  const lamp = createTarget(1);
  const plant = createTarget(30, { index: 1, data: datapoint({ revision: 2 }) });
  const watchPoint = watch({ datapoint_id: datapointID(0), revision: 1 });
  const demo = { ...lamp, registration: { ...lamp.registration, pk: -5 } };
  const text = (start: string) => expect.stringMatching(new RegExp(`^${start}`));

  it.each<[string, Partial<SceneDraft>, SceneTarget[], unknown[]]>([
    ['nothing', {}, [lamp], []],
    [
      'all that a new one lacks',
      { name: ' ', triggers: [], actions: [] },
      [],
      ['Give', 'Add at least one trigger', 'Add at least one action'],
    ],
    ['no trigger, but it is off', { triggers: [], active: false }, [lamp], []],
    [
      'a moment that has passed',
      { triggers: [{ ...over, time: '2020-01-02T08:00:00Z' }] },
      [lamp],
      ['This moment'],
    ],
    ['one that passed once it was saved', { triggers: [over] }, [lamp], []],
    ['3 triggers', { triggers: [time, time, time] }, [lamp], []],
    ['4 triggers', { triggers: [time, time, time, time] }, [lamp], ['You can add up to 3 trig']],
    ['101 actions', { actions: Array(101).fill(action()) }, [lamp], ['You can add up to 100 ']],
    ['devices that have gone', { triggers: [watch()] }, [], ['Remove this unavailable']],
    ['a demo device', {}, [demo], ['Mock devices']],
    ['a cooler of old, on', {}, [createTarget(5)], ['This cooler action']],
    [
      'a condition on a pulse',
      { triggers: [watch()] },
      [createTarget(12, { count: 4 }), createTarget(12, { index: 1, count: 4 })],
      ['The pulse button'],
    ],
    ['a datapoint that was changed', { triggers: [watchPoint] }, [lamp, plant], ['No trigger can']],
    ['one of two triggers', { triggers: [watchPoint, time] }, [lamp, plant], []],
    ['a lost trigger, but it is off', { triggers: [watchPoint], active: false }, [lamp, plant], []],
    ['a broken bathroom switch', {}, [createTarget(12, { count: 3 })], ['']],
  ])('%s', (_what, changes, targets, issues) => {
    const found = validate({ ...complete, ...changes }, targetsOf(...targets), {
      triggers: [over],
    });
    expect(found).toEqual(issues.map((issue) => text(String(issue))));
  });
});
