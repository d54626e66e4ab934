import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { startCloud } from '../../../cloud/server';
import { readSettingsFeedback } from '../model/settings';

vi.mock('../../platform/buildSettings');
vi.mock('../../platform/dataStore');
vi.mock('../../platform/network');
vi.mock('../../platform/randomId');
vi.mock('../../platform/secureStore');

const cloud = await startCloud({ controlPort: 0 });
vi.stubEnv('TEST_SERVER', cloud.url);

const { buildConfig } = await import('../config/buildConfig');
const { appIdStore } = await import('../session/appIdStore');
const { sessionStore } = await import('../session/sessionStore');
const { countryApi } = await import('./endpoints/countryApi');
const { familyApi } = await import('./endpoints/familyApi');
const { userApi } = await import('./endpoints/userApi');
const { createApiResource } = await import('./apiResource');

afterAll(() => cloud.close());

async function control(method: string, path: string, body?: object): Promise<void> {
  const reply = await fetch(`${cloud.control}${path}`, { method, body: JSON.stringify(body) });
  expect(reply.ok).toBe(true);
}

const MEMBER = { phone_number: '7700900102', password: 'member-pass' };

async function signIn(person = MEMBER) {
  const reply = await userApi.login({
    ...person,
    country: 1,
    app_id: await appIdStore.getAppId(),
    device_name: buildConfig.deviceName,
    app_version: buildConfig.version,
    platform: 'android',
  });
  if (!reply.ok) return reply;
  const { token } = Object(reply.data);
  return sessionStore.signIn(token, reply.sessionGeneration);
}

beforeEach(async () => {
  await control('POST', '/reset', {});
  await sessionStore.signOut();
});

it('signs in, comes back after a restart and loads the home with the rights in its rooms', async () => {
  expect(await signIn({ ...MEMBER, password: 'wrong' })).toMatchObject({ ok: false, status: 400 });
  expect(await signIn()).toEqual({ ok: true });

  const restored = await sessionStore.restore();
  if (!restored.ok || !restored.token) throw new Error('Nothing was restored');
  const { token, generation } = restored;
  const { deviceName: device_name, version: app_version } = buildConfig;
  expect(await userApi.status({ token, device_name, app_version })).toMatchObject({ ok: true });
  expect(sessionStore.confirmRestore(generation)).toBe(true);

  const home = await familyApi.getFamilyDeep(1);
  if (!home.ok) throw new Error(home.problem);
  const levels = home.data.zones.map(({ pk, permission }) => [pk, permission?.level]);
  // The bathroom is blocked for this member.
  expect(levels).toEqual([
    [1, 2],
    [2, 3],
    [3, 1],
    [5, 2],
  ]);
  expect(await familyApi.getFamilyDeep(2)).toMatchObject({ status: 404, accessUnavailable: true });
});

it('finds every device of the homes complete', async () => {
  await signIn({ phone_number: '7700900101', password: 'owner-pass' });
  for (const pk of [1, 2]) {
    const home = await familyApi.getFamilyDeep(pk);
    const devices = home.ok ? home.data.zones.flatMap((zone) => zone.registrations) : [];
    expect(devices.length).toBeGreaterThan(8);
    for (const registration of devices) {
      const settings = readSettingsFeedback(registration, registration.device.settings);
      expect(settings, registration.name).toMatchObject({ ok: true, complete: true });
    }
  }
});

it('keeps access when the connection drops, and ends the session when the service does', async () => {
  await signIn();
  await control('POST', '/rules', { path: 'zone/list/*', drop: true });
  expect(await familyApi.getFamilyDeep(1)).toMatchObject({
    problem: 'CONNECTION_ERROR',
    accessUnavailable: false,
    permissionReadFailed: true,
  });
  await control('DELETE', '/rules');
  await control('POST', '/sessions/end', {});
  expect(await familyApi.getFamilyDeep(1)).toMatchObject({ ok: false, cancelled: true });
  expect(sessionStore.getSnapshot()).toMatchObject({ token: null, notice: 'expired' });
  expect(await sessionStore.restore()).toMatchObject({ token: null });
});

it('still shows the countries when the session changes while they load', async () => {
  await control('POST', '/rules', { path: 'country/list', delayMs: 100, times: 1 });
  const generation = () => sessionStore.getSnapshot().generation;
  const countries = createApiResource(countryApi.getCountryList, {}, generation);
  const request = countries.request();
  await sessionStore.retryCleanup();
  expect(await request).toMatchObject({ ok: true });
  expect(countries.getSnapshot()).toMatchObject({ status: 'content' });
});
