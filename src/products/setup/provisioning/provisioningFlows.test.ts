import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ApiFailure, ApiResponse } from '../../../core/api/response';
import {
  runCloudRegistration,
  runConnectionDiscovery,
  runWifiValidation,
} from './provisioningFlows';
import { createProvisioningRuntime } from './provisioningRuntime';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const ok = (data: unknown): ApiResponse => ({ ok: true, status: 200, data });
const no = (status: number | null, data: unknown = {}): ApiFailure => ({
  ok: false,
  status,
  problem: status ? 'CLIENT_ERROR' : 'CONNECTION_ERROR',
  data,
});

/** The last answer stays. */
function answers(...list: ApiResponse[]) {
  let at = 0;
  return vi.fn(async () => list[Math.min(at++, list.length - 1)]!);
}

/** Lets all the time pass that a flow takes. */
async function settle<T>(result: Promise<T>): Promise<{ result: T; seconds: number }> {
  const startedAt = Date.now();
  const done = result.then((value) => ({
    result: value,
    seconds: (Date.now() - startedAt) / 1000,
  }));
  await vi.advanceTimersByTimeAsync(400_000);
  return done;
}

const module = { mac_address: 'A0:00', model: 'switch' };

describe('finding the device', () => {
  const discover = (info: ApiResponse[], status: ApiResponse[]) =>
    settle(
      runConnectionDiscovery(createProvisioningRuntime(), {
        localUrl: 'http://device.test',
        getModuleInfo: answers(...info),
        getStatus: answers(...status),
      }),
    );

  it.each([
    ['a new one', [ok(module)], [ok({ status: 'idle' })], { firmwareType: 'mqtt' }],
    ['an older one', [no(null), no(404), ok(module)], [no(404)], { firmwareType: 'legacy' }],
    ['one that is slow', [ok(module)], [no(500), ok({ status: 'idle' })], { firmwareType: 'mqtt' }],
  ])('knows %s', async (_, info, status, data) => {
    const { result } = await discover(info, status);
    expect(result).toMatchObject({ ok: true, data: { ...data, moduleInfo: module } });
  });

  it.each([
    ['another thing at that address', [ok({})], [no(404)], 'invalid_response', 0],
    ['a page in place of an answer', [ok('<html>')], [no(404)], 'invalid_response', 0],
    ['a status that is no text', [ok(module)], [ok({ status: 5 })], 'invalid_response', 0],
    ['nothing', [no(null)], [], 'connection_timeout', 180],
  ])('gives up on %s', async (_, info, status, errorCode, after) => {
    const { result, seconds } = await discover(info, status);
    expect(result).toMatchObject({ ok: false, errorCode });
    expect(seconds).toBe(after);
  });
});

describe('the test of the Wi-Fi', () => {
  const testing = ok({ status: 'testing' });

  it.each([
    ['success', [testing, no(null), ok({ status: 'success' })], { ok: true }, 3],
    ['refusal', [ok({ status: 'failed' })], { errorCode: 'validation_failed' }, 1],
    ['nonsense', [ok({ status: 'fine' })], { errorCode: 'invalid_response' }, 1],
    ['no verdict', [testing], { errorCode: 'validation_timeout' }, 42],
    ['silence: the device may have joined', [testing, no(null)], { ok: true }, 42],
  ])('ends with %s', async (_, list, expected, after) => {
    const runtime = createProvisioningRuntime();
    const asked = { localUrl: 'http://device.test', getStatus: answers(...list) };
    const { result, seconds } = await settle(runWifiValidation(runtime, asked));
    expect(result).toMatchObject(expected);
    expect(seconds).toBe(after);
  });
});

describe('putting the device into the home', () => {
  const created = ok({ pk: 40, device: { is_online: false } });
  const offline = ok({ pk: 40, device: { is_online: false } });
  const online = ok({ pk: 40, device: { is_online: true } });

  function register(calls: {
    create?: ApiResponse[];
    get?: ApiResponse[];
    remove?: ApiResponse[];
  }) {
    const service = {
      createRegistration: answers(...(calls.create ?? [created])),
      getRegistration: answers(...(calls.get ?? [online])),
      deleteRegistration: answers(...(calls.remove ?? [ok({})])),
    };
    const runtime = createProvisioningRuntime();
    const device = { moduleInfo: module, familyPK: 1, regID: 'one' };
    return { service, runtime, done: runCloudRegistration(runtime, { ...device, ...service }) };
  }

  it('repeats the same request until the device has joined, and waits until it is online', async () => {
    const { service, done } = register({
      create: [no(404), no(500), created],
      get: [offline, no(null), online],
    });
    const { result } = await settle(done);
    expect(result).toMatchObject({ ok: true, registration: { device: { is_online: true } } });
    expect(service.createRegistration).toHaveBeenCalledTimes(3);
    expect(service.createRegistration).toHaveBeenLastCalledWith(
      { module_info: module, family_pk: 1, reg_id: 'one' },
      expect.objectContaining({ timeout: 15_000 }),
    );
    expect(service.deleteRegistration).not.toHaveBeenCalled();
  });

  it.each([
    [no(401, ''), 'unauthorized'],
    [no(403), 'forbidden'],
    [no(403, { status: 0 }), 'duplicate'],
    [no(403, { status: 3 }), 'expired'],
    [no(403, { status: 4 }), 'expired'],
    [no(403, { status: 6 }), 'non_smart'],
    [ok({ name: 'without a key' }), 'invalid_response'],
  ])('ends at once when the service refuses: %#', async (answer, errorCode) => {
    const { service, done } = register({ create: [answer] });
    const { result, seconds } = await settle(done);
    expect(result).toMatchObject({ ok: false, errorCode });
    expect(seconds).toBe(0);
    expect(service.getRegistration).not.toHaveBeenCalled();
    expect(service.deleteRegistration).not.toHaveBeenCalled();
  });

  it.each([
    ['a device that never joined', [no(404)], 'not_on_wifi'],
    ['a service that is down', [no(404), no(500)], 'registration_timeout'],
    ['no answer at all', [no(null)], 'registration_timeout'],
  ])('tells %s apart when its time is over', async (_, create, errorCode) => {
    const { result, seconds } = await settle(register({ create }).done);
    expect(result).toMatchObject({ ok: false, errorCode });
    expect(seconds).toBe(150);
  });

  it.each([
    ['never online', [offline], [no(500), ok({})], 'confirmation_timeout', 2],
    ['never online and gone by itself', [offline], [no(404)], 'confirmation_timeout', 1],
    ['a broken record', [ok({ pk: 40 })], [ok({})], 'invalid_response', 1],
    ['no right to ask', [no(403)], [ok({})], 'forbidden', 0],
  ])('takes back what failed, unless it may not ask: %s', async (_, get, remove, code, deleted) => {
    const { service, done } = register({ get, remove });
    const { result } = await settle(done);
    expect(result).toMatchObject({ ok: false, errorCode: code });
    expect(service.deleteRegistration).toHaveBeenCalledTimes(deleted);
  });

  it('says so when the device could not be taken back', async () => {
    const { done } = register({ get: [offline], remove: [no(500)] });
    const { result } = await settle(done);
    expect(result).toMatchObject({
      errorCode: 'cleanup_failed',
      originalErrorCode: 'confirmation_timeout',
    });
  });

  it('keeps a device that came online while the phone had no network', async () => {
    const { service, runtime, done } = register({ get: [offline, online] });
    await vi.advanceTimersByTimeAsync(500);
    runtime.setAvailability({ networkIsAvailable: false });
    await vi.advanceTimersByTimeAsync(60_000);
    runtime.setAvailability({ networkIsAvailable: true });
    const { result } = await settle(done);
    expect(result).toMatchObject({ ok: true });
    expect(service.deleteRegistration).not.toHaveBeenCalled();
  });

  it('says nothing about a run that ended', async () => {
    const { runtime, service, done } = register({ get: [offline] });
    await vi.advanceTimersByTimeAsync(5000);
    runtime.dispose();
    const { result } = await settle(done);
    expect(result).toEqual({ ok: false, cancelled: true });
    expect(service.deleteRegistration).not.toHaveBeenCalled();
  });
});
