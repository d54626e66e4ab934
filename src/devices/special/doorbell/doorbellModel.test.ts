import { describe, expect, it } from 'vitest';
import {
  buildDoorbellSceneCondition,
  buildDoorbellSceneRingAction,
  buildDoorbellUpdate,
  DOORBELL_SCENE_EVENTS,
  doorbellSceneEventId,
  isDoorbellSceneRingAction,
  normalizeDoorbellInteger,
  readDoorbellConfig,
  readDoorbellFeedback,
  validateDoorbellConfig,
} from './doorbellModel';

const config = {
  free_brightness: 0,
  welcome_brightness: 50,
  trigger_brightness: 100,
  trigger_distance_mm: 100,
  welcome_distance_mm: 300,
};

it.each([
  ['۱۲۰۰', 1200],
  ['٣٠', 30],
  [' 42 ', 42],
  ['0042', 42],
  ['9007199254740991', 9007199254740991],
  ['9007199254740992', null],
  ['', null],
  ['+5', null],
  ['-5', null],
  ['12.5', null],
  ['1 200', null],
  ['1,200', null],
  [12.5, null],
  [-3, -3],
  [true, null],
])('reads %j as %j', (value, number) => {
  expect(normalizeDoorbellInteger(value)).toBe(number);
});

describe('a configuration', () => {
  it.each([
    [{}, {}],
    [{ welcome_distance_mm: 119 }, { welcome_distance_mm: 'threshold_gap' }],
    [{ welcome_distance_mm: 120 }, {}],
    [{ trigger_distance_mm: 0, welcome_distance_mm: 1 }, { trigger_distance_mm: 'distance_range' }],
    [{ welcome_distance_mm: 3001 }, { welcome_distance_mm: 'distance_range' }],
    [{ free_brightness: 101 }, { free_brightness: 'brightness_range' }],
    [{ free_brightness: '50' }, { free_brightness: 'brightness_range' }],
    [{ free_brightness: undefined }, { free_brightness: 'brightness_range' }],
  ])('with %j', (change, errors) => {
    const validation = validateDoorbellConfig({ ...config, ...change });
    expect(validation.errors).toEqual(errors);
    expect(validation.valid).toBe(Object.keys(errors).length === 0);
  });

  it('may be typed', () => {
    const typed = validateDoorbellConfig({ ...config, free_brightness: '۵۰' }, { coerce: true });
    expect(typed).toMatchObject({ valid: true, normalized: { free_brightness: 50 } });
  });

  it('is read only where all of it is there, and without what belongs to nobody', () => {
    const { free_brightness: _, ...incomplete } = config;
    expect(readDoorbellConfig({ data: { ...config, mode: 'free' } })).toEqual(config);
    expect(readDoorbellConfig({ data: incomplete })).toBeNull();
    expect(readDoorbellConfig({ data: { ...config, free_brightness: '0' } })).toBeNull();
    expect(readDoorbellConfig(undefined)).toBeNull();
  });
});

it('reads each part of the feedback on its own', () => {
  const read = (data: object) => Object.values(readDoorbellFeedback({ data: { ...data } }));
  expect(read({ mode: 'welcome', ringing: false, distance_mm: 0 })).toEqual(['welcome', false, 0]);
  expect(read({ mode: 'Free', ringing: 1, distance_mm: -1 })).toEqual([null, null, null]);
  expect(read({ mode: 'free', distance_mm: 12.5 })).toEqual(['free', null, null]);
});

describe('an update', () => {
  it('holds the changed fields alone, as numbers and in their order', () => {
    const draft = {
      ...config,
      welcome_distance_mm: '۱۵۰۰',
      trigger_brightness: 90,
      free_brightness: 5,
    };
    const dirty = ['welcome_distance_mm', 'trigger_brightness', 'trigger_brightness'];
    expect(Object.entries(buildDoorbellUpdate(config, draft, dirty))).toEqual([
      ['trigger_brightness', 90],
      ['welcome_distance_mm', 1500],
    ]);
  });

  it.each([
    ['invalid authoritative state', { welcome_distance_mm: 1 }, { free_brightness: 'x' }, ['x']],
    ['invalid doorbell configuration', {}, { free_brightness: 'x' }, ['x']],
    ['unknown doorbell configuration field', {}, {}, ['x']],
    ['doorbell update has no changes', {}, {}, ['free_brightness']],
    [
      'invalid merged doorbell configuration',
      {},
      { trigger_distance_mm: 400, welcome_distance_mm: 500 },
      ['trigger_distance_mm'],
    ],
  ])('refuses with "%s"', (message, held, changed, dirty) => {
    const update = () =>
      buildDoorbellUpdate({ ...config, ...held }, { ...config, ...changed }, dirty);
    expect(update).toThrow(message);
  });
});

it('names scene events by what is stored of them', () => {
  for (const { id } of DOORBELL_SCENE_EVENTS) {
    expect(doorbellSceneEventId(buildDoorbellSceneCondition(id))).toBe(id);
  }
  expect(() => buildDoorbellSceneCondition('knock')).toThrow('unknown doorbell scene event');
  expect(doorbellSceneEventId({ key: 'ring_event', op: '==', val: 'true' })).toBeNull();
  expect(doorbellSceneEventId({ key: 'mode_event', op: '!=', val: 'free' })).toBeNull();
  expect(doorbellSceneEventId(null)).toBeNull();
});

it('knows its own ring action', () => {
  expect(isDoorbellSceneRingAction(buildDoorbellSceneRingAction())).toBe(true);
  const others = [{ action: 'ring', value: 1 }, { action: 'learn' }, ['ring'], null];
  expect(others.filter(isDoorbellSceneRingAction)).toEqual([]);
});
