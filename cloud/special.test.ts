import { beforeEach, describe, expect, test } from 'vitest';
import { asRecord } from './json.ts';
import { OWNER, ask, control, openCloud, openLine, part, signIn } from './testClient.ts';
import type { Line } from './testClient.ts';

// The devices that answer with more than one report: curtain group, doorbell and gateway.

const cloud = await openCloud();
let owner: string;
let line: Line;
beforeEach(async () => {
  await control(cloud, 'POST', '/reset');
  owner = await signIn(cloud, OWNER);
  line = await openLine(cloud, owner);
});

const advance = (advanceMs: number) => control(cloud, 'POST', '/clock', { advanceMs });

/** The data of the next report's first channel. */
async function report(): Promise<Record<string, unknown>> {
  const frame = await line.next('new_state');
  return asRecord(part(frame, 'registration', 'device', 'channels', 0, 'data')) ?? {};
}

async function stateOf(pk: number) {
  line.unread();
  line.send({ command: 'get_state', pk });
  return report();
}

describe('curtain group', () => {
  const tell = (data: object) => line.send({ command: 'update_state', pk: 28, index: 0, data });
  const order = (action: string, curtain: number, command: string) => ({
    action,
    curtain,
    command,
  });

  test.each([
    ['learns', order('learn', 20, 'up'), 3000, ['learning', 'success'], 19, 1],
    ['forgets', order('forget', 8, 'stop'), 0, ['success'], 7, 5],
    ['sends', order('send', 8, 'down'), 1000, ['sending', 'success'], 7, 7],
    ['does not send what it never learned', order('test', 9, 'down'), 0, ['not_learned'], 8, 3],
  ])('%s', async (_what, sent, ms, statuses, slot, mask) => {
    tell(sent);
    for (const [at, status] of statuses.entries()) {
      if (at > 0) await advance(ms);
      expect(await report()).toMatchObject({ ...sent, status });
    }
    const idle = await stateOf(28);
    expect(Object.keys(idle)).toEqual(['paired', 'action']);
    expect(idle.action).toBe('state');
    expect(part(idle.paired, slot)).toBe(mask);
  });

  test.each([
    ['an unknown action', { action: 'dance' }],
    ['learning for all', order('learn', 33, 'up')],
    ['curtain 34', order('send', 34, 'up')],
    ['sideways', order('send', 1, 'left')],
  ])('ignores %s', async (_what, data) => {
    tell(data);
    expect((await stateOf(28)).action).toBe('state');
  });

  test('reports a sweep, with the curtains that it missed', async () => {
    await control(cloud, 'PATCH', '/devices/28', { outcome: { missing: [4] } });
    tell(order('send', 33, 'up'));
    await report();
    await advance(120_000);
    const reports = [await report()];
    while (reports.at(-1)?.status === 'sending') reports.push(await report());
    expect(reports.at(-2)).toMatchObject({ loop: 3, loops: 3, total: 32 });
    expect(reports.at(-1)).toMatchObject({ status: 'partial_success', missing: [4] });
  });

  test('takes as long as the tests say, and reaches all when none is missing', async () => {
    await control(cloud, 'PATCH', '/devices/28', { outcome: { stepMs: 100, missing: [] } });
    tell(order('learn', 20, 'up'));
    await report();
    await advance(100);
    expect(await report()).toMatchObject({ action: 'learn', status: 'success' });
    tell(order('send', 33, 'up'));
    await report();
    await advance(600);
    const reports = [await report()];
    while (reports.at(-1)?.status === 'sending') reports.push(await report());
    expect(reports.at(-1)).toEqual({
      ...order('send', 33, 'up'),
      paired: expect.any(Array),
      status: 'success',
    });
  });

  test('works on one thing at a time, but stops at once', async () => {
    tell(order('send', 33, 'up'));
    const first = await report();
    tell(order('send', 2, 'up'));
    expect(await report()).toMatchObject({ curtain: 2, status: 'busy' });
    tell(order('forget', 2, 'stop'));
    expect(await report()).toMatchObject({ action: 'forget', status: 'busy' });
    expect(await stateOf(28)).toEqual(first);
    tell(order('send', 33, 'stop'));
    expect(await report()).toMatchObject({ command: 'up', status: 'cancelled' });
    expect(await report()).toMatchObject({ command: 'stop', status: 'sending' });
    tell({ action: 'cancel' });
    expect(await report()).toMatchObject({ command: 'stop', status: 'cancelled' });
    expect(await report()).toMatchObject({ action: 'cancel', status: 'cancelled' });
    await advance(200_000);
    expect((await stateOf(28)).action).toBe('state');
  });
});

describe('doorbell', () => {
  const approach = (distance: number) =>
    control(cloud, 'PATCH', '/devices/29', { data: { 0: { distance_mm: distance } } });

  test('lights by distance and rings for whoever comes close', async () => {
    await approach(1500);
    expect(await report()).toMatchObject({ mode: 'welcome', ringing: false, distance_mm: 1500 });
    await approach(500);
    expect(await report()).toMatchObject({ mode: 'trigger', ringing: true });
    await approach(400);
    await report();
    await advance(3000);
    expect(await report()).toMatchObject({ mode: 'trigger', ringing: false, distance_mm: 400 });
    await approach(2000);
    expect(await report()).toMatchObject({ mode: 'free', ringing: false });
  });

  test('can be pressed by the tests', async () => {
    await control(cloud, 'PATCH', '/devices/29', { data: { 0: { ringing: true } } });
    expect(await report()).toMatchObject({ ringing: true, mode: 'free' });
    await advance(3000);
    expect(await report()).toMatchObject({ ringing: false });
  });

  test('rings on command, unless it is locked', async () => {
    const ring = { command: 'update_state', pk: 29, index: 0, data: { action: 'ring' } };
    line.send(ring);
    expect(await report()).toMatchObject({ ringing: true });
    await advance(3000);
    expect(await report()).toMatchObject({ ringing: false });
    line.send({ command: 'settings_update', pk: 29, settings: { lock: 1 } });
    line.send(ring);
    expect((await stateOf(29)).ringing).toBe(false);
  });
});

describe('gateway', () => {
  const request = '0b0f6c1e-5d4a-4e6f-9a7b-0c1d2e3f4a5b';
  /** Writes to a datapoint and answers how it ends. */
  async function write(index: number, sent: object) {
    const id = `3f2b8c1e-5d4a-4e6f-9a7b-0c1d2e3f4a${(16 + index).toString(16)}`;
    const data = { datapoint_id: id, request_id: request, ...sent };
    line.send({ command: 'update_state', pk: 34, index, data });
    const first = await report();
    await advance(2000);
    const statuses = [part(first, 'write', 'status')];
    let last = first;
    while (!['verified', 'failed', 'unknown'].includes(String(statuses.at(-1)))) {
      last = await report();
      statuses.push(part(last, 'write', 'status'));
    }
    expect(part(last, 'write', 'request_id')).toBe(request);
    return { statuses: statuses.join(' '), value: last.value };
  }
  const written = 'accepted pending verified';

  test.each([
    ['a boolean', 2, { action: 'write', value: false }, written, false],
    ['a slider', 3, { action: 'write', value: 100 }, written, 100],
    ['above the limit', 3, { action: 'write', value: 101 }, 'failed', 35],
    ['a text for a number', 3, { action: 'write', value: '50' }, 'failed', 35],
    ['an option', 5, { action: 'write', value: 'away' }, written, 'away'],
    ['no such option', 5, { action: 'write', value: 'party' }, 'failed', 'day'],
    [
      '32 bytes of text',
      6,
      { action: 'write', value: 'سلام'.repeat(4) },
      written,
      'سلام'.repeat(4),
    ],
    [
      '33 bytes of text',
      6,
      { action: 'write', value: `${'سلام'.repeat(4)}!` },
      'failed',
      'Plant room',
    ],
    ['a button', 7, { action: 'trigger' }, written, null],
    ['a value for a button', 7, { action: 'write', value: 1 }, 'failed', null],
    ['a reading', 0, { action: 'write', value: 50 }, 'failed', 48.5],
  ])('%s', async (_what, index, sent, statuses, value) => {
    expect(await write(index, sent)).toEqual({ statuses, value });
  });

  test('a counter takes integers of any length, written as digits', async () => {
    const count = (value: unknown) => write(10, { action: 'write', value });
    const large = { statuses: written, value: 98765432109876543210n };
    expect(await count('98765432109876543210')).toEqual(large);
    expect(await count('0')).toEqual({ statuses: written, value: '0' });
    expect(await count('12')).toEqual({ statuses: written, value: '12' });
    expect(await count('1.5')).toEqual({ statuses: 'failed', value: '12' });
  });

  test('writes nothing while it is locked, or while the datapoint is offline', async () => {
    const off = { action: 'write', value: false };
    await control(cloud, 'PATCH', '/devices/34', { data: { 2: { online: false } } });
    await report();
    expect(await write(2, off)).toEqual({ statuses: 'failed', value: true });
    await control(cloud, 'PATCH', '/devices/34', { data: { 2: { online: true } } });
    await report();
    line.send({ command: 'settings_update', pk: 34, settings: { lock: 1 } });
    expect(await write(2, off)).toEqual({ statuses: 'failed', value: true });
  });

  test('a removed datapoint stays as bare as it was', async () => {
    const points = async () => {
      const { body } = await ask(cloud, 'GET', 'registration/34', { token: owner });
      return part(body, 'device', 'channels');
    };
    const before = await points();
    const data = {
      action: 'write',
      datapoint_id: '3f2b8c1e-5d4a-4e6f-9a7b-0c1d2e3f4a1d',
      request_id: request,
      value: 1,
    };
    expect(part(before, 13, 'data', 'datapoint_id')).toBe(data.datapoint_id);
    line.send({ command: 'update_state', pk: 34, index: 13, data });
    await stateOf(34);
    expect(await points()).toEqual(before);
  });

  test('ends as the tests say', async () => {
    const outcome = { write: ['accepted', 'failed'], error: 'No power' };
    await control(cloud, 'PATCH', '/devices/34', { outcome });
    expect(await write(2, { action: 'write', value: false })).toEqual({
      statuses: 'accepted failed',
      value: true,
    });
  });

  test('loses an error, and gets a datapoint more', async () => {
    await control(cloud, 'PATCH', '/devices/34', { data: { 12: { quality: 1, error: null } } });
    expect(await report()).not.toHaveProperty('error');
    const data = { 13: { enabled: true, title: 'Fan' }, 14: { enabled: true, value: 3 } };
    await control(cloud, 'PATCH', '/devices/34', { data });
    const [renewed, fresh] = [await report(), await report()];
    expect(renewed).toMatchObject({ configured: true, title: 'Fan', revision: 3 });
    expect(fresh).toMatchObject({ configured: true, value: 3, revision: 1 });
    expect(renewed.datapoint_id).not.toBe(fresh.datapoint_id);
  });

  test('counts only a new description as a change of the inventory', async () => {
    const status = async () => {
      const { body } = await ask(cloud, 'GET', 'registration/34', { token: owner });
      return part(body, 'device', 'gateway_status');
    };
    const before = await status();
    await control(cloud, 'PATCH', '/devices/34', { data: { 0: { value: 50 } } });
    expect(await status()).toEqual(before);
    await control(cloud, 'PATCH', '/devices/34', { data: { 0: { title: 'Flow' } } });
    await control(cloud, 'PATCH', '/devices/34', { data: { 1: { enabled: false } } });
    expect(await status()).toMatchObject({ enabled_channels: 12, version: { 0: 3 } });
    const { body } = await ask(cloud, 'GET', 'registration/34', { token: owner });
    expect(part(body, 'device', 'channels', 0, 'data')).toMatchObject({
      title: 'Flow',
      revision: 2,
    });
    expect(part(body, 'device', 'channels', 1, 'data')).toEqual({
      kind: 'modbus_datapoint',
      schema: 2,
      configured: false,
      enabled: false,
      datapoint_id: '3f2b8c1e-5d4a-4e6f-9a7b-0c1d2e3f4a11',
      revision: 2,
    });
  });
});
