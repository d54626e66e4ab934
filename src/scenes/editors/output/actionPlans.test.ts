import { describe, expect, it } from 'vitest';
import type { PlainRecord } from '../../../core/model/types';
import type { SceneValue } from '../../model/scene';
import {
  type ActionChoice,
  type ActionPlan,
  answered,
  answerOf,
  chosenCommand,
  openedWith,
  movedTo,
  nextDuration,
} from './actionChoice';
import { ACTION_PLANS } from './actionPlans';

type Kind = keyof typeof ACTION_PLANS;
const planOf = (kind: Kind): ActionPlan => ACTION_PLANS[kind];
const stored = (value: SceneValue | null, data: PlainRecord = {}) => ({
  id: '1',
  channelPk: 100,
  value,
  data,
});

it.each<[string, Kind, ReturnType<typeof stored> | null, object | null]>([
  ['a new plug', 'plug', null, { value: 0, data: {} }],
  [
    'a plug with a timer',
    'taviroPlug',
    stored(1, { duration: 90 }),
    { value: 1, data: { duration: 90 } },
  ],
  ['a new cooler', 'cooler', null, { value: null, data: { pump: 0, fan: 0 } }],
  ['a cooler of old, off', 'cooler', stored(0), { value: null, data: { pump: 0, fan: 0 } }],
  ['a cooler of old, on', 'cooler', stored(1), null],
  ['half a thermostat', 'thermostat', stored(0, { dtemp: 40 }), { value: 0, data: { dtemp: 40 } }],
  ['a new boiler', 'boiler', null, { value: 0, data: { power: false } }],
  [
    'a boiler in summer',
    'boiler',
    stored(0, { power: true, summer_winter: false, dtemp_radiator: 70 }),
    { value: 0, data: { power: true, summer_winter: false } },
  ],
  ['a new dimmer', 'singleDimmer', null, { value: 0, data: {} }],
  ['a dimmer without brightness', 'singleDimmer', stored(1), { value: 1, data: {} }],
  ['one that is turned off', 'singleDimmer', stored(0, { brightness: 45 }), { value: 0, data: {} }],
  ['a part of a colour', 'rgbStrip', stored(1, { red: 0 }), { value: 1, data: { red: 0 } }],
  ['a light strip that is off', 'rgbStrip', stored(0, { red: 9 }), { value: 0, data: {} }],
  ['a sound meter that is off', 'slm', stored(0, { sensitivity: 9 }), { value: 0, data: {} }],
  ['a room without a light', 'hotel', stored(0), null],
  ['a remote without a code', 'irRemote', stored(0, { pairing: 0 }), null],
  ['a curtain that was stopped', 'curtain', stored(0), { value: 0, data: {} }],
  ['nothing at all', 'switch1', stored(null), null],
])('%s is stored as it was answered, once anything else changes', (_, kind, initial, expected) => {
  const plan = planOf(kind);
  const { value, data } = openedWith(plan, initial);
  expect(chosenCommand(plan, { value, data })).toEqual(expected);
});

it.each<[Kind, ReturnType<typeof stored>, field: string, answer: unknown]>([
  ['switch1', stored(true), 'value', 1],
  ['boiler', stored(0, { power: 1, summer_winter: 0 }), 'power', true],
  ['boiler', stored(0, { power: 1, summer_winter: 0 }), 'summer_winter', false],
])('a %s stored as %j is shown as chosen, and stays as it was', (kind, initial, field, answer) => {
  const plan = planOf(kind);
  const opened = openedWith(plan, initial);
  expect(answerOf(opened, field)).toBe(answer);
  expect(chosenCommand(plan, opened)).toEqual({ value: initial.value, data: initial.data });
});

describe('questions', () => {
  const fieldsOf = (kind: Kind, choice: ActionChoice, index = 0) =>
    planOf(kind)
      .questions(choice, { index, data: {} })
      .map(({ field }) => field);

  it('follow from the answers', () => {
    const boiler = openedWith(planOf('boiler'), null);
    expect(fieldsOf('boiler', boiler)).toEqual(['power']);
    const on = answered(boiler, 'power', true);
    expect(fieldsOf('boiler', on)).toEqual(['power', 'summer_winter', 'dtemp_water']);
    expect(fieldsOf('boiler', answered(on, 'summer_winter', true))).toHaveLength(4);
    expect(fieldsOf('plug', { value: 1, data: {} })).toEqual(['value', 'duration']);
  });

  it.each([
    ['ambrelCurtain', 0, ['arrow-right', 'arrow-left']],
    ['ambrelCurtain', 1, ['arrow-upward', 'arrow-downward']],
    ['shCurtain', 0, ['arrow-left', 'arrow-right']],
    ['wcCurtain', 0, ['power', 'power-off']],
    ['wcCurtain', 2, ['arrow-left', 'arrow-right']],
  ] as const)('of a "%s", output %i, point the right way', (kind, index, icons) => {
    const [question] = planOf(kind).questions({ value: null, data: {} }, { index, data: {} });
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

it('keeps what was stored until an answer or the output is changed', () => {
  const plan = planOf('singleDimmer');
  const off = { value: 0, data: { brightness: 45 } };
  const opened = openedWith(plan, stored(off.value, off.data));
  expect(chosenCommand(plan, opened)).toEqual(off);
  expect(chosenCommand(plan, movedTo(plan, opened, 1))).toEqual({ value: 0, data: {} });
  const dimmed = answered(opened, 'brightness', 30);
  expect(chosenCommand(plan, dimmed)).toEqual({ value: 1, data: { brightness: 30 } });
});
