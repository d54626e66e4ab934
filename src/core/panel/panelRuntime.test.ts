import { beforeEach, describe, expect, it, vi } from 'vitest';
import { createLiveHome } from '../family/liveHome';
import { commandFieldsOf, DEVICE_KINDS, isManaged } from '../model/deviceKinds';
import type { OutgoingMessage } from '../model/types';
import { createPanelRuntime } from './panelRuntime';
import { defaultPolicy } from './policy';
import type { PanelRuntimeSnapshot } from './types';

const lamp = {
  pk: 7,
  name: 'Lamp',
  device: {
    pk: 70,
    device_id: 'lamp',
    ui_type: 2,
    channels: [{ index: 0, data: { value: 0, duration: 5, relays: [1] } }],
  },
};
const home = {
  pk: 1,
  name: 'Home',
  zones: [
    { pk: 10, name: 'Hall', permission: { level: 2 }, registrations: [lamp] },
    { pk: 11, name: 'Roof', permission: { level: 3 }, registrations: [{ ...lamp, pk: 8 }] },
  ],
};

let live = createLiveHome();
let panel = createPanelRuntime(live);
const policy = defaultPolicy('1');
beforeEach(() => {
  live = createLiveHome();
  live.takeHome(home, live.moment());
  live.show({ isShown: true, isConfirmed: true });
  panel = createPanelRuntime(live);
  panel.publish({
    enabled: true,
    status: 'ready',
    config: policy,
    accessibleHomes: [home, { pk: 2, name: 'Other' }],
    availableSceneIDs: ['5'],
    voiceEntitled: true,
  });
});

type Change = Partial<PanelRuntimeSnapshot>;
const selectedHall = {
  ...policy,
  homeRules: {
    1: { roomMode: 'selected', roomIDs: ['10'], sceneMode: 'selected', sceneIDs: ['6'] },
  },
} as const;
const withoutScenes = { ...policy, features: { ...policy.features, scenes: false } };
const withoutDevices = { ...policy, features: { ...policy.features, devices: false } };
const voice = new FormData();
voice.set('family_id', '1');

describe('requests of a shared panel', () => {
  it.each<[string, string, Change, boolean, unknown?]>([
    ['post', '/user/login/?x=1', {}, true],
    ['get', 'user/login', {}, false],
    ['put', 'user/profile', {}, false],
    ['post', 'user/logout', {}, false],
    ['post', 'user/logout', { adminUnlocked: true }, true],
    ['get', 'company/detail/ORIVAN', {}, true],
    ['get', 'country/list', { config: null }, true],
    ['get', 'family/list', { config: null }, false],
    ['get', 'family/list', { config: null, adminUnlocked: true }, true],
    ['get', 'family/deep/2', {}, true],
    ['get', 'family/deep/3', {}, false],
    ['get', 'family/deep/3', { adminUnlocked: true }, true],
    ['get', 'zone/list/1/2', {}, false],
    ['get', 'v1/scene/list/1?page=2', {}, true],
    ['get', 'v1/scene/list/2', {}, false],
    ['get', 'v1/scene/list/1', { config: withoutScenes }, false],
    ['get', 'registration/8', {}, true],
    ['get', 'registration/8', { config: selectedHall }, false],
    ['get', 'registration/7', { status: 'loading' }, false],
    ['get', 'registration/9', {}, false],
    ['get', 'user/profile', { adminUnlocked: true }, false],
    ['post', 'v1/assistant/command/', {}, true, voice],
    [
      'post',
      'v1/assistant/command/',
      {},
      true,
      {
        _parts: [
          ['audio', {}],
          ['family_id', 1],
        ],
      },
    ],
    ['post', 'v1/assistant/command/', {}, false, { family_id: 2 }],
    ['post', 'v1/assistant/command/', { sleeping: true }, false, voice],
    ['post', 'v1/assistant/command/', { network: false }, false, voice],
    ['get', 'anything', { enabled: false }, true],
  ])('%s %s with %o: %s', (method, url, change, allowed, body) => {
    panel.publish(change);
    expect(panel.requestCheck(method, url, body) === null).toBe(allowed);
  });
});

describe('commands of a shared panel', () => {
  const write = (data: unknown, index: unknown = 0) =>
    JSON.parse(JSON.stringify({ command: 'update_state', pk: '7', index, data }));
  const scene = (pk: number): OutgoingMessage => ({ command: 'launch_scene', pk });
  const read = (pk: number): OutgoingMessage => ({ command: 'get_state', pk });
  it.each<[OutgoingMessage, Change, boolean]>([
    [write({ value: 1 }), {}, true],
    [write({ value: 1 }), { validating: true }, false],
    [write({ value: 1 }), { network: false }, false],
    [write({ value: 1 }), { foreground: false }, false],
    [write({ value: 1 }), { accessibleHomes: [] }, false],
    [write({ value: 1 }, '0'), {}, true],
    [write({ value: 1 }, 1), {}, false],
    [write({ value: 1 }, null), {}, false],
    [write([]), {}, false],
    [{ ...write({ value: 1 }), pk: 8 }, {}, false],
    [write({ pairing: 0, action: '', switch_ch3: 1, duration: 5 }), {}, true],
    [write({ pairing: '1' }), {}, false],
    [write({ pairing: true }), {}, false],
    [write({ duration: 6 }), {}, false],
    [write({ sensitivity: 60 }), {}, false],
    [write({ dtemp: 21, brightness: 40, action: 'send' }), {}, true],
    [write({ switch_ch7: 1 }), {}, false],
    [write({ action: 'learn' }), {}, false],
    [write({ relays: [1] }), {}, false],
    [write({ value: 1 }), { sleeping: true }, false],
    [scene(5), { sleeping: true }, false],
    [read(8), { validating: true, sleeping: true }, true],
    [read(8), { config: selectedHall }, true],
    [read(9), {}, false],
    [read(8), { config: withoutDevices }, true],
    [scene(5), {}, true],
    [scene(6), {}, false],
    [scene(5), { config: selectedHall }, false],
    [scene(5), { config: withoutScenes }, false],
    [scene(5), { validating: true }, false],
    [{ command: 'settings_update', pk: 7, settings: { lock: 1 } }, { adminUnlocked: true }, false],
    [{ command: 'firmware_update', pk: 7 }, { enabled: false }, true],
  ])('%j with %o: %s', (message, change, allowed) => {
    panel.publish(change);
    expect(panel.sendCheck(message, panel.capture()) === null).toBe(allowed);
  });

  it.each(DEVICE_KINDS.map((kind, ui_type) => [kind.name, ui_type, kind] as const))(
    'are those that a "%s" takes every day',
    (_, ui_type, kind) => {
      const channels = [0, 1, 2, 3].map((index) => ({ index, data: {} }));
      const device = { ...lamp.device, ui_type, channels };
      const zones = [{ ...home.zones[0]!, registrations: [{ ...lamp, device }] }];
      live.takeHome({ ...home, zones }, live.moment());
      for (const { index } of channels) {
        for (const [key, field] of Object.entries(commandFieldsOf(kind, index) ?? {})) {
          const isRefused = panel.sendCheck(write({ [key]: field.min }, index), panel.capture());
          expect([key, isRefused !== null]).toEqual([key, isManaged(field, field.min)]);
        }
      }
    },
  );

  it('are refused to an owner from before a switch of home', () => {
    const owner = panel.capture();
    panel.publish({ policyGeneration: 1 });
    expect(panel.sendCheck(read(7), owner)?.reason).toBe('command-or-owner');
    expect(panel.sendCheck(read(7))).not.toBeNull();
  });
});

describe('ownership', () => {
  it('of the administrator ends with every lock', () => {
    panel.publish({ adminUnlocked: true });
    const owner = panel.captureAdmin();
    expect([panel.owns(owner, true), panel.owns(panel.capture(), true)]).toEqual([true, false]);
    expect(panel.owns(null)).toBe(false);
    panel.lock();
    panel.publish({ adminUnlocked: true });
    expect([panel.owns(owner, true), panel.owns(owner)]).toEqual([false, true]);
    panel.publish({ sleeping: true });
    expect(() => panel.assertAdmin()).toThrow('PANEL_POLICY_DENIED');
  });

  it('is everybody’s on a phone', () => {
    const phone = createPanelRuntime();
    expect(phone.owns(null, true)).toBe(true);
    expect(() => phone.assertAdmin()).not.toThrow();
  });
});

it('judges by the live home itself, and lets its followers know of it', () => {
  const heard = vi.fn();
  panel.subscribe(heard);
  live.takeReport({ pk: 7, device: { channels: [{ index: 0, data: { value: 1, duration: 6 } }] } });
  expect(heard).toHaveBeenCalledTimes(1);
  expect(panel.getSnapshot().family).toBe(live.getSnapshot().family);
  const message = { command: 'update_state', pk: 7, index: 0, data: { duration: 6 } } as const;
  expect(panel.sendCheck(message, panel.capture())).toBeNull();
  live.clear();
  expect(panel.sendCheck(message, panel.capture())).not.toBeNull();
});
