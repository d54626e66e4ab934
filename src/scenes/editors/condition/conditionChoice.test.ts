import { beforeEach, describe, expect, it } from 'vitest';
import { deviceKindOf } from '../../../core/model/deviceKinds';
import { localeStore } from '../../../i18n/localeStore';
import { createTarget } from '../../fakeTarget';
import type { SceneCondition, SceneValue } from '../../model/scene';
import type { DeviceTrigger } from '../../model/sceneDraft';
import { type ConditionChoice, startCondition, withChannel, withStep } from './conditionChoice';

beforeEach(() => localeStore.setLocale('en'));

const trigger = (condition: SceneCondition, channelPk = 100): DeviceTrigger => ({
  id: 't',
  kind: 'device_state',
  channelPk,
  condition,
});
const plain = ({ property, op, val, isReady }: ConditionChoice) =>
  [property?.key ?? null, op, val, isReady] as const;

describe('a condition begins with', () => {
  it.each<[what: string, type: number, stored: SceneCondition | null, choice: unknown[]]>([
    ['the first property', 6, null, ['temp', '==', 25, true]],
    ['what was stored', 8, { key: 'power', op: '>', val: 0 }, ['power', '>', 0, true]],
    // Read as 1, it would turn into its opposite.
    [
      'a value that is not offered',
      1,
      { key: 'value', op: '==', val: false },
      ['value', '==', false, true],
    ],
    [
      'a comparison that is not offered',
      8,
      { key: 'power', op: '!=', val: 5 },
      ['power', '!=', 5, true],
    ],
    [
      'a property that is not offered',
      23,
      { key: 'fault', op: '==', val: 4 },
      ['fault', '==', 4, true],
    ],
    [
      'a question, for a cooler of old',
      5,
      { key: 'value', op: '==', val: 1 },
      ['pump', '==', 1, false],
    ],
  ])('%s', (_what, type, stored, choice) => {
    const { registration } = createTarget(type);
    expect(plain(startCondition(registration, stored && trigger(stored)))).toEqual(choice);
  });

  it('nothing on an output that only gives pulses', () => {
    const { registration } = createTarget(12, { count: 4 });
    const stored = trigger({ key: 'value', op: '==', val: 1 }, 101);
    expect(plain(startCondition(registration, stored))).toEqual([null, '==', 0, false]);
  });
});

it.each<[what: string, type: number, from: number, to: number, val: SceneValue, kept: SceneValue]>([
  ['keeps what it offers too', 24, 0, 1, 0, 0],
  ['drops what it does not offer', 24, 0, 2, 0, 1],
  ['drops it on the way back', 24, 2, 0, 2, 1],
  ['offers again after a pulse', 12, 1, 3, 0, 1],
])('another output %s', (_what, type, from, to, val, kept) => {
  const { registration } = createTarget(type, { count: 4 });
  const stored = trigger({ key: 'value', op: '==', val }, 100 + from);
  const { channel } = createTarget(type, { index: to, count: 4 });
  const { name } = deviceKindOf(registration);
  expect(plain(withChannel(startCondition(registration, stored), name, channel))).toEqual([
    'value',
    '==',
    kept,
    true,
  ]);
});

it('steps within the bounds, from whatever was stored', () => {
  const { registration } = createTarget(6);
  const at = (val: number) => startCondition(registration, trigger({ key: 'dtemp', op: '>', val }));
  expect(
    [withStep(at(34), 1), withStep(at(35), 1), withStep(at(99), -1)].map(({ val }) => val),
  ).toEqual([35, 35, 35]);
});
