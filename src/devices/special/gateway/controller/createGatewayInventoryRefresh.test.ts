import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { PlainRecord, Registration } from '../../../../core/model/types';
import { gatewayChannels, gatewayRegistration } from '../fakeGateway';
import { gatewayInventoryOwner } from '../model/inventory';
import { createGatewayInventoryRefresh, type GatewayRead } from './createGatewayInventoryRefresh';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const gateway = (fields: PlainRecord = {}, version = 1, device = {}) =>
  gatewayRegistration({ channels: gatewayChannels([fields], version), ...device });

type Read = Registration | number | (() => GatewayRead);

/** Reads answer one after the other; the last one again and again. */
function setUp(...reads: Read[]) {
  const owner = {
    key: 'first',
    registrationOwner: gatewayInventoryOwner(gateway()),
    pk: 30,
    active: true,
    connected: true,
  };
  const onEnd = vi.fn();
  const requestState = vi.fn(async () => true);
  const requestDetail = vi.fn(async (): Promise<GatewayRead> => {
    const read = (reads.length > 1 ? reads.shift() : reads[0]) ?? gateway();
    await new Promise((resolve) => setTimeout(resolve, 100));
    if (typeof read === 'function') return read();
    return typeof read === 'number' ? { ok: false, status: read } : { ok: true, data: read };
  });
  const check = createGatewayInventoryRefresh({
    getOwner: () => ({ ...owner }),
    requestState,
    requestDetail,
    onBegin: () => undefined,
    onEnd,
  });
  return { check, owner, onEnd, requestState, requestDetail };
}

it('is content when two reads agree, and joins who asks meanwhile', async () => {
  const newer = gateway({ value: 99 }, 2);
  const { check, onEnd, requestState, requestDetail } = setUp(gateway(), newer);
  const results = [check.refresh(), check.refresh()];
  await vi.advanceTimersByTimeAsync(300);
  expect(await Promise.all(results)).toEqual([true, true]);
  expect([requestState.mock.calls.length, requestDetail.mock.calls.length]).toEqual([1, 2]);
  expect(onEnd.mock.calls).toEqual([[newer]]);
});

it.each<[string, Read[], number]>([
  ['changed', [gateway({ title: 'a' }), gateway({ title: 'b' }), gateway({ title: 'c' })], 3],
  ['changed', [gateway({}, 3), gateway({}, 2), gateway({}, 1)], 3],
  ['permission', [403], 1],
  ['permission', [404], 1],
  ['unavailable', [gateway(), 500], 2],
  ['identity', [gateway({}, 1, { mac_address: '02:00:00:00:00:99' })], 1],
  ['offline', [gateway({}, 1, { is_online: false })], 1],
  ['incompatible', [gateway({ decimals: 13 })], 1],
  [
    'unavailable',
    [
      () => {
        throw new Error('Broken');
      },
    ],
    1,
  ],
])('says %s', async (problem, reads, count) => {
  const { check, onEnd, requestDetail } = setUp(...reads);
  const result = check.refresh();
  await vi.advanceTimersByTimeAsync(400);
  expect(await result).toBe(false);
  expect(onEnd.mock.calls).toEqual([[problem]]);
  expect(requestDetail).toHaveBeenCalledTimes(count);
});

it('needs another read when the gateway changed during the last', async () => {
  const { check, onEnd, requestDetail } = setUp(gateway());
  void check.refresh();
  await vi.advanceTimersByTimeAsync(150);
  check.changed();
  await vi.advanceTimersByTimeAsync(200);
  expect(requestDetail).toHaveBeenCalledTimes(3);
  expect(onEnd).toHaveBeenCalledTimes(1);
  expect(onEnd).toHaveBeenCalledWith(gateway());
});

it('gives up after 15 s, and at once when the question does not leave', async () => {
  const { check, onEnd, requestDetail, requestState } = setUp();
  requestDetail.mockReturnValue(new Promise(() => undefined));
  const result = check.refresh();
  await vi.advanceTimersByTimeAsync(15_000);
  expect([await result, onEnd.mock.calls]).toEqual([false, [['timeout']]]);
  requestState.mockResolvedValue(false);
  expect(await check.refresh()).toBe(false);
  expect(onEnd).toHaveBeenLastCalledWith('unavailable');
});

it('ends without a word when nobody needs it any more', async () => {
  for (const change of [{ key: 'second' }, { active: false }, { connected: false }]) {
    const { check, owner, onEnd, requestDetail } = setUp(gateway());
    const result = check.refresh();
    await vi.advanceTimersByTimeAsync(50);
    Object.assign(owner, change);
    await vi.advanceTimersByTimeAsync(100);
    expect([await result, onEnd.mock.calls, requestDetail.mock.calls.length]).toEqual([
      false,
      [[null]],
      1,
    ]);
  }
  const { check, onEnd } = setUp(gateway());
  const result = check.refresh();
  check.cancel();
  expect([await result, onEnd.mock.calls]).toEqual([false, [[null]]]);
});
