import { afterEach, expect, it, vi } from 'vitest';
import { localRegistrationApi } from './localRegistrationApi';

vi.mock(import('../../../platform/network'));

const fetched = vi.fn<typeof fetch>(async () => new Response('{"status":"idle"}'));
vi.stubGlobal('fetch', fetched);
afterEach(() => fetched.mockClear());

const device = 'http://device.test/ap/2/';
const lastCall = () => {
  const [address, init] = fetched.mock.lastCall ?? [];
  return { address, ...init };
};

it('asks for networks, anew only when told to', async () => {
  const networks = 'http://device.test/ap/2/api/registration/networks';
  await localRegistrationApi.getNetworks(device, { timeout: 100 });
  expect(lastCall().address).toBe(networks);
  await localRegistrationApi.getNetworks(device, false);
  expect(lastCall().address).toBe(networks);
  await localRegistrationApi.getNetworks(device, true);
  expect(lastCall().address).toBe(`${networks}?refresh=1`);
});

it('hands over the Wi-Fi, an empty password too, and nothing that belongs to the session', async () => {
  await localRegistrationApi.postCredentials(device, 'Maple Guest', '', 'one');
  const { body, headers } = lastCall();
  expect(body instanceof FormData && [...body.entries()]).toEqual([
    ['ssid', 'Maple Guest'],
    ['password', ''],
    ['reg_id', 'one'],
  ]);
  expect(Object.keys(headers ?? {})).toEqual(['Accept-Language']);
});

it('tells a call that was taken back from one that failed', async () => {
  fetched.mockImplementation(async (_, init) => {
    init?.signal?.throwIfAborted();
    throw new Error('refused');
  });
  const { signal } = new AbortController();
  expect(await localRegistrationApi.getStatus(device, { signal })).toMatchObject({
    ok: false,
    problem: 'CONNECTION_ERROR',
  });
  expect(
    await localRegistrationApi.getStatus(device, { signal: AbortSignal.abort() }),
  ).toMatchObject({ ok: false, cancelled: true, stale: true, problem: 'CANCEL_ERROR' });
});
