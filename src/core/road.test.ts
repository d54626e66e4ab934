import { afterAll, expect, it, vi } from 'vitest';
import { startCloud } from '../../cloud/server';
import { report as reportNetwork } from '../platform/__mocks__/network';

vi.mock('../platform/appState');
vi.mock('../platform/buildSettings');
vi.mock('../platform/dataStore');
vi.mock('../platform/network');
vi.mock('../platform/randomId');
vi.mock('../platform/reload');
vi.mock('../platform/secureStore');

const cloud = await startCloud({ controlPort: 0 });
vi.stubEnv('TEST_SERVER', cloud.url);

const { familyApi } = await import('./api/endpoints/familyApi');
const { userApi } = await import('./api/endpoints/userApi');
const { createSelectedFamily } = await import('./selection/createSelectedFamily');
const { liveHome } = await import('./family/liveHome');
const { channelValue } = await import('./model/merge');
const { panelRuntime } = await import('./panel/panelRuntime');
const { sessionStore } = await import('./session/sessionStore');
const { UserWebsocket } = await import('./socket/userWebsocket');
const { selectedFamilyStore } = await import('./storage/selectedFamilyStore');

afterAll(() => cloud.close());

async function control(method: string, path: string, body?: object): Promise<unknown> {
  const reply = await fetch(`${cloud.control}${path}`, { method, body: JSON.stringify(body) });
  expect(reply.ok).toBe(true);
  return reply.json();
}

const OWNER = { phone_number: '7700900101', password: 'owner-pass', country: 1 };
/** A switch whose versions have left the range that plain JSON can hold. */
const CEILING_LIGHT = 2;
const FIRST_VERSION = 9007199254740993n;

async function signIn(): Promise<void> {
  const reply = await userApi.login({
    ...OWNER,
    app_id: 'road',
    device_name: 'Test device',
    app_version: '5.7.6',
    platform: 'android',
  });
  expect(reply).toMatchObject({ ok: true });
  await sessionStore.signIn(Object(reply.data).token, reply.sessionGeneration);
}

function openHome() {
  const home = createSelectedFamily({
    loadDeep: familyApi.getFamilyDeep,
    storage: selectedFamilyStore,
    home: liveHome,
    panel: panelRuntime,
  });
  const stop = home.start();
  return { ...home, stop };
}

it('leads from sign-in to a lamp that lights, through a lost network, to the end of the session', async () => {
  await signIn();
  const first = openHome();
  await first.operations.loadFamily({ pk: 1, name: 'Lake House' });
  first.stop();

  // The app starts again: the session and the home come back.
  const restored = await sessionStore.restore();
  expect(restored.ok && sessionStore.confirmRestore(restored.generation)).toBe(true);
  const home = openHome();
  await vi.waitFor(() => expect(home.getSnapshot().status).toBe('ready'));

  const socket = new UserWebsocket();
  const lamp = () => Object.values(liveHome.device(CEILING_LIGHT)?.device.channels ?? [])[0];
  const isOn = () => channelValue(lamp());
  const press = (value: number) =>
    socket.send({ command: 'update_state', pk: CEILING_LIGHT, index: 0, data: { value } });

  socket.connect();
  await vi.waitFor(() => expect(socket.connected).toBe(true));
  const wasOn = Number(isOn());
  expect(lamp()?.version).toBe(String(FIRST_VERSION));
  expect(await press(1 - wasOn)).toEqual({ type: 'WS', ok: true });
  await vi.waitFor(() => expect(isOn()).toBe(1 - wasOn));
  expect(lamp()?.version).toBe(String(FIRST_VERSION + 1n));

  // Someone else uses the lamp while the tablet is out of reach.
  await control('POST', '/rules', { path: '*/*/*', drop: true });
  reportNetwork({ isInternetReachable: false });
  expect(await press(1)).toMatchObject({ type: 'Unavailable', reason: 'not-connected' });
  expect(await home.operations.refreshSelectedFamily()).toMatchObject({ ok: false });
  expect(home.getSnapshot()).toMatchObject({ status: 'ready', error: 'CONNECTION_ERROR' });
  await control('PATCH', `/devices/${CEILING_LIGHT}`, { data: { 0: { value: wasOn } } });

  await control('DELETE', '/rules');
  reportNetwork({ isInternetReachable: true });
  await vi.waitFor(() => expect(socket.connected).toBe(true));
  expect(isOn()).toBe(1 - wasOn);
  await socket.send({ command: 'get_state', pk: CEILING_LIGHT });
  await vi.waitFor(() => expect(isOn()).toBe(wasOn));
  expect(lamp()?.version).toBe(String(FIRST_VERSION + 2n));

  await control('POST', '/sessions/end', {});
  await vi.waitFor(() => expect(sessionStore.getSnapshot().notice).toBe('expired'));
  expect(socket.getConnectionSnapshot().reason).toBe('auth-rejected');
  await vi.waitFor(async () => expect(await selectedFamilyStore.get()).toBeNull());
});
