import { describe, expect, it } from 'vitest';
import { routes } from '../routes';
import {
  defaultPolicy,
  featureAllowed,
  homeAllowed,
  mayUseRoute,
  migratePolicy,
  rulesForHome,
  sceneAllowed,
  scopedFamily,
  validPolicy,
  voiceEntitled,
} from './policy';
import type { PanelState } from './types';

const home = {
  pk: 1,
  name: 'Home',
  zones: [10, 11].map((pk) => ({ pk, name: 'Room', registrations: [] })),
};

describe('the stored policy', () => {
  const valid = defaultPolicy('1');
  it.each([
    ['another version', { version: 3 }],
    ['no home field', { homeID: undefined }],
    ['an id with a dot', { homeIDs: ['a.b'] }],
    ['a number as id', { homeIDs: [7] }],
    ['rules under a blank', { homeRules: { 'a b': rulesForHome(valid) } }],
    ['rules without rooms', { homeRules: { 1: { ...rulesForHome(valid), roomIDs: undefined } } }],
    ['a missing feature', { features: { devices: true } }],
  ])('is invalid with %s, and then allows nothing', (_, change) => {
    const policy = { ...valid, ...change };
    expect(validPolicy(policy)).toBe(false);
    expect(homeAllowed(policy, '1') || featureAllowed(policy, 'devices')).toBe(false);
    expect(() => migratePolicy(policy)).toThrow('PANEL_STORAGE');
  });

  it('is kept as it is, and starts open where none is stored', () => {
    expect(migratePolicy(valid)).toBe(valid);
    expect(migratePolicy(null)).toEqual(defaultPolicy());
  });
});

describe('the first form of the policy', () => {
  const first = {
    version: 1,
    homeID: '1',
    roomMode: 'selected',
    roomIDs: ['10'],
    sceneIDs: ['5'],
    voiceEnabled: false,
  };

  it('keeps its limits when it is brought up to date', () => {
    const policy = migratePolicy(first);
    expect(validPolicy(policy)).toBe(true);
    expect([homeAllowed(policy, 1), homeAllowed(policy, 2)]).toEqual([true, false]);
    expect(scopedFamily(home, policy)?.zones.map((zone) => zone.pk)).toEqual([10]);
    expect([sceneAllowed(policy, 5), sceneAllowed(policy, 6)]).toEqual([true, false]);
    expect([featureAllowed(policy, 'voice'), featureAllowed(policy, 'devices')]).toEqual([
      false,
      true,
    ]);
  });

  it.each([{ roomIDs: [] }, { homeID: null }, { voiceEnabled: 'no' }])(
    'is refused with %j',
    (change) => {
      expect(() => migratePolicy({ ...first, ...change })).toThrow('PANEL_STORAGE');
    },
  );
});

it('no home is allowed when none is selected', () => {
  const policy = { ...defaultPolicy('1'), homeMode: 'selected' as const };
  expect(validPolicy(policy)).toBe(true);
  expect(homeAllowed(policy, '1')).toBe(false);
  expect(scopedFamily(home, policy)).toBeNull();
});

it.each([
  [true, true],
  ['true', true],
  ['yes', false],
  [undefined, false],
])('a company with asr_access %j has the voice assistant: %s', (asr_access, entitled) => {
  expect(voiceEntitled({ asr_access })).toBe(entitled);
});

describe('screens', () => {
  const ready: PanelState = {
    enabled: true,
    status: 'ready',
    config: defaultPolicy('1'),
    foreground: true,
  };
  const noCameras = {
    ...defaultPolicy('1'),
    features: { ...defaultPolicy().features, cameras: false },
  };
  it.each([
    [routes.HOME, {}, true],
    [routes.HOME, { status: 'loading' as const }, false],
    [routes.PRODUCTS, {}, false],
    [routes.PRODUCTS, { enabled: false }, true],
    [routes.CAMERA, { config: noCameras }, false],
    [routes.CAMERA_EDIT, {}, false],
    [routes.CAMERA_EDIT, { adminUnlocked: true }, true],
    [routes.CAMERA_EDIT, { adminUnlocked: true, sleeping: true }, false],
  ])('%s with %j: %s', (route, change, allowed) => {
    expect(mayUseRoute({ ...ready, ...change }, route)).toBe(allowed);
  });
});
