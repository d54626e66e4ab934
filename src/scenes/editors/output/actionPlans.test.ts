import { describe, expect, it } from 'vitest';
import type { PlainRecord } from '../../../core/model/types';
import { createTarget } from '../../fakeTarget';
import type { SceneValue } from '../../model/scene';
import { type ActionChoice, actionPlanOf, answered, lightOf, nextDuration } from './actionPlans';

const planOf = (uiType: number) => actionPlanOf(createTarget(uiType).registration);
const stored = (value: SceneValue, data: PlainRecord = {}) => ({
  id: '1',
  channelPk: 100,
  value,
  data,
});
const finished = (uiType: number, choice: ActionChoice) => {
  const { finish = (same: ActionChoice) => same } = planOf(uiType);
  return finish(choice);
};

it.each<[string, number, ReturnType<typeof stored> | null, object]>([
  ['a new plug', 0, null, { value: 0, data: {} }],
  ['a plug with a timer', 8, stored(1, { duration: 90 }), { value: 1, data: { duration: 90 } }],
  ['a plug that is turned off', 8, stored(0, { duration: 90 }), { value: 0, data: {} }],
  ['a new cooler', 5, null, { data: { pump: 0, fan: 0 } }],
  ['a cooler of old, off', 5, stored(0), { data: { pump: 0, fan: 0 } }],
  ['a cooler of old, on', 5, stored(1), { data: {} }],
  ['a thermostat', 6, stored(1, { dtemp: 40 }), { value: 0, data: { fan: 0, mode: 0, dtemp: 40 } }],
  ['a new dimmer', 13, null, { value: 0, data: { brightness: 0 } }],
  ['a dimmer without brightness', 13, stored(1), { value: 1, data: { brightness: 50 } }],
  ['a curtain that was stopped', 7, stored(0), { value: 0, data: {} }],
])('%s starts as it will be stored', (_, uiType, initial, expected) => {
  expect(finished(uiType, planOf(uiType).start(initial))).toEqual(expected);
});

describe('questions', () => {
  const fieldsOf = (uiType: number, choice: ActionChoice, index = 0) =>
    planOf(uiType)
      .questions(choice, index)
      .map(({ field }) => field);

  it('follow from the answers', () => {
    const boiler = planOf(23).start(null);
    expect(fieldsOf(23, boiler)).toEqual(['power']);
    const on = answered(boiler, 'power', true);
    expect(fieldsOf(23, on)).toEqual(['power', 'summer_winter', 'dtemp_water']);
    expect(fieldsOf(23, answered(on, 'summer_winter', true))).toHaveLength(4);
    expect(fieldsOf(0, { value: 1, data: {} })).toEqual(['value', 'duration']);
  });

  it.each([
    [18, 0, ['arrow-right', 'arrow-left']],
    [18, 1, ['arrow-upward', 'arrow-downward']],
    [20, 0, ['arrow-left', 'arrow-right']],
    [24, 0, ['power', 'power-off']],
    [24, 2, ['arrow-left', 'arrow-right']],
  ])('of type %i, output %i, point the right way', (uiType, index, icons) => {
    const [question] = planOf(uiType).questions({ data: {} }, index);
    const options = question?.ask === 'choice' ? question.options : [];
    expect(options.map(({ icon }) => icon)).toEqual(icons);
  });
});

it.each([
  [0, -1, 0],
  [0, 1, 10],
  [50, 1, 60],
  [600, 1, 1200],
  [3600, 1, 3600],
  [90, 1, 10],
  [90, -1, 0],
] as const)('from %i s, a step of %i leads to %i s', (from, direction, to) => {
  expect(nextDuration(from, direction)).toBe(to);
});

it('opens a colour that was stored empty as white', () => {
  const white = { red: 255, green: 255, blue: 255, brightness: 100 };
  expect([lightOf(null), lightOf({ data: {} })]).toEqual([white, white]);
  expect(lightOf({ data: { red: 0, brightness: 0 } })).toEqual({ ...white, red: 0, brightness: 0 });
});
