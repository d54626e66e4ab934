import { beforeEach, describe, expect, test } from 'vitest';
import { asRecord } from './json.ts';
import { MEMBER, OWNER, ask, control, openCloud, openLine, part, signIn } from './testClient.ts';
import type { Line } from './testClient.ts';

const cloud = await openCloud();
let owner: string;
let line: Line;
beforeEach(async () => {
  await control(cloud, 'POST', '/reset');
  owner = await signIn(cloud, OWNER);
  line = await openLine(cloud, owner);
});

const advance = (advanceMs: number) => control(cloud, 'POST', '/clock', { advanceMs });

function channelIn(frame: unknown, index: number): unknown {
  const channels = part(frame, 'registration', 'device', 'channels');
  return Array.isArray(channels) && channels.find((entry) => part(entry, 'index') === index);
}

async function stateOf(from: Line, pk: number, index = 0) {
  from.unread();
  from.send({ command: 'get_state', pk });
  return channelIn(await from.next('new_state'), index);
}

/** What the channel's data become, or null when the command changes nothing. */
async function command(from: Line, pk: number, index: number, data: object) {
  const before = await stateOf(from, pk, index);
  from.send({ command: 'update_state', pk, index, data });
  // The answer to this follows the report, or comes alone.
  from.send({ command: 'get_state', pk });
  const after = channelIn(await from.next('new_state'), index);
  if (part(after, 'version') === part(before, 'version')) return null;
  await from.next('new_state');
  expect(BigInt(String(part(after, 'version')))).toBe(BigInt(String(part(before, 'version'))) + 1n);
  return part(after, 'data');
}

const COMMANDS: [
  what: string,
  device: number,
  index: number,
  sent: object,
  changes: object | null,
][] = [
  ['a switch takes 0 and 1', 1, 0, { value: 1 }, { value: 1 }],
  ['a repeated value counts as a command', 1, 0, { value: 0 }, { value: 0 }],
  ['a switch takes no boolean', 1, 0, { value: true }, null],
  ['a switch takes no text', 1, 0, { value: '1' }, null],
  ['unknown keys are dropped', 1, 0, { value: 1, colour: 'red' }, { value: 1 }],
  ['a command without a known key is ignored', 1, 0, { colour: 'red' }, null],
  ['a channel that is not there', 2, 2, { value: 1 }, null],
  ['the second gang', 2, 1, { value: 1 }, { value: 1 }],
  ['a plug with a timer, which it does not report', 9, 0, { value: 1, duration: 60 }, { value: 1 }],
  ['a timer without a value', 9, 0, { duration: 60 }, null],
  ['the last relay', 12, 15, { value: 1 }, { value: 1 }],
  ['a metering plug', 11, 0, { value: 1 }, { value: 1, power: 94.1, current: 0.41 }],
  ['a cooler, one key', 10, 0, { fan: 2 }, { fan: 2 }],
  ['one wrong key refuses the whole', 10, 0, { pump: 1, fan: 3 }, null],
  ['a thermostat', 14, 0, { dtemp: 10, mode: 0, fan: 4 }, { dtemp: 10, mode: 0, fan: 4 }],
  ['a thermostat out of range', 14, 0, { dtemp: 36 }, null],
  ['a reading cannot be written', 14, 0, { temp: 30 }, null],
  ['a curtain', 5, 0, { value: 2 }, { value: 2 }],
  ['a curtain beyond its range', 5, 0, { value: 3 }, null],
  ['the travel time of a curtain', 5, 0, { duration: 300 }, { duration: 300 }],
  ['no travel time', 5, 0, { duration: 0 }, null],
  ['a remote that is offline', 40, 0, { pairing: 0, channel: 1 }, null],
  ['the blind of the bathroom', 23, 2, { value: 1 }, { value: 1 }],
  ['a lamp of the bathroom knows no 2', 23, 1, { value: 2 }, null],
  ['a strip', 6, 0, { red: 0, green: 255, blue: 9 }, { red: 0, green: 255, blue: 9 }],
  ['a dimmer', 7, 0, { brightness: 100 }, { brightness: 100 }],
  ['half a percent', 7, 0, { brightness: 55.5 }, null],
  ['the sound monitor', 15, 0, { sensitivity: 255 }, { sensitivity: 255 }],
  ['a boiler reports what was sent', 22, 0, { power: false }, { power: false }],
  ['boiler water too cold', 22, 0, { dtemp_water: 34 }, null],
  ['a dryer', 24, 0, { value: 3 }, { value: 3 }],
  ['a dryer beyond its range', 24, 0, { value: 4 }, null],
  ['a remote', 25, 0, { pairing: 0, channel: 17 }, { pairing: 0, channel: 17 }],
  ['a remote without a slot', 25, 0, { pairing: 0 }, null],
  ['a slot that only the radio remote has', 25, 0, { pairing: 0, channel: 21 }, null],
  ['the radio remote', 27, 0, { pairing: 0, channel: 21 }, { pairing: 0, channel: 21 }],
  ['a bridge takes nothing', 26, 0, { connected: 0, medium: 'none' }, null],
  [
    'a hotel room drops the sensors',
    31,
    0,
    { switch_ch2: true, fire_alarm: 1 },
    { switch_ch2: true },
  ],
  ['an offline device', 30, 0, { value: 1 }, null],
  ['doorbell light', 29, 0, { free_brightness: 0 }, { free_brightness: 0 }],
  ['doorbell zones too close', 29, 0, { trigger_distance_mm: 1481 }, null],
  [
    'doorbell zones just apart',
    29,
    0,
    { trigger_distance_mm: 1480 },
    { trigger_distance_mm: 1480 },
  ],
];

test.each(COMMANDS)('%s', async (_what, pk, index, sent, changes) => {
  const before = asRecord(part(await stateOf(line, pk, index), 'data'));
  expect(await command(line, pk, index, sent)).toEqual(changes && { ...before, ...changes });
});

test('REST shows a device exactly as it reports itself, every type of the homes included', async () => {
  for (const home of [1, 2]) {
    const { body } = await ask(cloud, 'GET', `family/deep/${home}`, { token: owner });
    const zones = part(body, 'zones');
    const devices = (Array.isArray(zones) ? zones : []).flatMap((zone) =>
      part(zone, 'registrations'),
    );
    for (const stored of devices) {
      line.send({ command: 'get_state', pk: part(stored, 'pk') });
      const reported = part(await line.next('new_state'), 'registration');
      expect(stored).toMatchObject(asRecord(reported) ?? {});
    }
    expect(devices.length).toBeGreaterThan(8);
  }
});

describe('with the right to use, but not to manage', () => {
  let guest: Line;
  beforeEach(async () => {
    const member = await signIn(cloud, MEMBER);
    const { body } = await ask(cloud, 'GET', 'user/info', { token: member });
    const invitation = { token: owner, json: { user_id: part(body, 'user_id') } };
    await ask(cloud, 'POST', 'member/2', invitation);
    guest = await openLine(cloud, member);
  });

  test.each([
    ['travel time', 5, { value: 1, duration: 60 }],
    ['learning a slot', 25, { pairing: 1, channel: 2 }],
    ['learning a curtain', 28, { action: 'learn', curtain: 20, command: 'up' }],
    ['forgetting a curtain', 28, { action: 'forget', curtain: 1, command: 'up' }],
    ['the doorbell', 29, { free_brightness: 1 }],
  ])('%s is refused', async (_what, pk, data) => {
    expect(await command(guest, pk, 0, data)).toBeNull();
    expect(await command(line, pk, 0, data)).not.toBeNull();
  });

  test('viewing is not using, and settings are managing', async () => {
    expect(await command(guest, 9, 0, { value: 1 })).toBeNull();
    guest.send({ command: 'settings_update', pk: 25, settings: { lock: 1 } });
    line.send({ command: 'settings_update', pk: 25, settings: { backlight: 7 } });
    expect(await guest.next('settings_update')).toEqual({
      command: 'settings_update',
      pk: 25,
      settings: { lock: 0, networkled: 1, localapi: 1, backlight: 7 },
    });
  });
});

describe('what follows by itself', () => {
  test.each([
    ['a timer ends the output', 9, 0, { value: 1, duration: 60 }, 59_900, 200],
    ['a curtain arrives', 5, 0, { value: 2 }, 29_900, 200],
    ['the air freshener is a pulse', 21, 1, { value: 1 }, 400, 200],
  ])('%s', async (_what, pk, index, data, early, rest) => {
    await command(line, pk, index, data);
    await advance(early);
    expect(part(await stateOf(line, pk, index), 'data', 'value')).not.toBe(0);
    await advance(rest);
    expect(part(channelIn(await line.next('new_state'), index), 'data', 'value')).toBe(0);
  });

  test('the next value ends a timer', async () => {
    await command(line, 9, 0, { value: 1, duration: 60 });
    await command(line, 9, 0, { value: 1 });
    await advance(120_000);
    expect(part(await stateOf(line, 9), 'data', 'value')).toBe(1);
  });

  test.each([
    ['pushbutton', 1, 0, { value: 1 }, { pushbutton: 1 }, 600],
    ['presshold', 5, 0, { value: 1 }, { presshold: 1 }, 1100],
  ])('%s makes it short', async (_what, pk, index, data, settings, after) => {
    line.send({ command: 'settings_update', pk, settings });
    await command(line, pk, index, data);
    await advance(after);
    expect(part(await stateOf(line, pk, index), 'data', 'value')).toBe(0);
  });

  test('the bathroom takes along what its setting says', async () => {
    line.send({ command: 'settings_update', pk: 21, settings: { autoon: 5 } });
    const values = async () => {
      line.send({ command: 'get_state', pk: 21 });
      let frame: unknown;
      // The answer holds all channels, reports only those that changed.
      do frame = await line.next('new_state');
      while (channelIn(frame, 3) === undefined || channelIn(frame, 2) === undefined);
      return [0, 1, 2, 3].map((index) => part(channelIn(frame, index), 'data', 'value'));
    };
    line.send({ command: 'update_state', pk: 21, index: 0, data: { value: 1 } });
    expect(await values()).toEqual([1, 1, 0, 1]);
    await advance(600);
    expect(await values()).toEqual([1, 0, 0, 1]);
    line.send({ command: 'update_state', pk: 21, index: 0, data: { value: 0 } });
    expect(await values()).toEqual([0, 0, 0, 0]);
  });

  test('a remote has learned two seconds after its echo, unless it heard nothing', async () => {
    expect(await command(line, 25, 0, { pairing: 1, channel: 2 })).toMatchObject({ ch2: 0 });
    await advance(2000);
    expect(part(await stateOf(line, 25), 'data', 'ch2')).toBe(1);
    await control(cloud, 'PATCH', '/devices/25', { outcome: { learn: 'timeout' } });
    await command(line, 25, 0, { pairing: 1, channel: 3 });
    await advance(60_000);
    expect(part(await stateOf(line, 25), 'data', 'ch3')).toBe(0);
  });
});

describe('settings', () => {
  test.each([
    ['one key answers with all', 14, { theme: 2 }, { theme: 2 }],
    ['one wrong value refuses all', 14, { lock: 1, theme: 3 }, null],
    ['a setting of another type', 5, { pushbutton: 1 }, null],
    ['a hotel room is never quite dark', 31, { lock: 1, backlight: 0 }, null],
    ['an unknown key beside a known one', 29, { localapi: 0, backlight: 5 }, { localapi: 0 }],
  ])('%s', async (_what, pk, settings, changes) => {
    const read = async () => {
      const { body } = await ask(cloud, 'GET', `registration/${pk}`, { token: owner });
      return asRecord(part(body, 'device', 'settings'));
    };
    const before = await read();
    line.send({ command: 'settings_update', pk, settings });
    await stateOf(line, pk);
    expect(await read()).toEqual({ ...before, ...changes });
  });
});

describe('firmware', () => {
  test('bars the device until the update has finished', async () => {
    line.send({ command: 'update_state', pk: 13, index: 0, data: { value: 1 } });
    expect(await line.next('error')).toEqual({
      command: 'error',
      code: 'FIRMWARE_UPDATE_REQUIRED',
    });
    line.send({ command: 'settings_update', pk: 13, settings: { lock: 1 } });
    await line.next('error');

    line.send({ command: 'firmware_update', pk: 13 });
    line.send({ command: 'firmware_update', pk: 13 });
    await stateOf(line, 13);
    await advance(5000);
    const states = [];
    for (let state; state !== 'FINISH'; states.push(state)) {
      state = part(await line.next('firmware_update'), 'state');
    }
    expect(states).toEqual(['10%', '60%', 'FINISH']);
    line.send({ command: 'firmware_update', pk: 13 });
    await stateOf(line, 13);
    await advance(5000);
    expect(line.unread()).toEqual([]);
    expect(await command(line, 13, 0, { value: 1 })).toEqual({ value: 1 });
    const { body } = await ask(cloud, 'GET', 'firmware/update/13', { token: owner });
    expect(part(body, 'current')).toEqual({ pk: 2, version: '1.1' });
    expect(part(body, 'latest')).toMatchObject({ pk: 2, version: '1.1' });
  });

  test('stops when the device goes offline, and can be started again', async () => {
    const start = async () => {
      line.send({ command: 'firmware_update', pk: 13 });
      await stateOf(line, 13);
    };
    await start();
    await control(cloud, 'PATCH', '/devices/13', { online: false });
    await line.next('new_state');
    await advance(5000);
    await start();
    await advance(5000);
    expect(line.unread()).toEqual([]);
    await control(cloud, 'PATCH', '/devices/13', { online: true });
    await start();
    await advance(5000);
    expect(await line.next('firmware_update')).toMatchObject({ state: '10%' });
  });

  test('follows a script, and may leave the old release', async () => {
    const steps = [{ afterMs: 9000, state: 'FINISH' }];
    await control(cloud, 'PUT', '/devices/13/firmware', { steps, install: false });
    line.send({ command: 'firmware_update', pk: 13 });
    await stateOf(line, 13);
    await advance(9000);
    expect(part(await line.next('firmware_update'), 'state')).toBe('FINISH');
    const { body } = await ask(cloud, 'GET', 'registration/13', { token: owner });
    expect(part(body, 'device', 'needs_firmware_update')).toBe(true);
  });
});
