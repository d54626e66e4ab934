import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { change as changeApp, subscribe as followApp } from '../../platform/__mocks__/appState';
import { report as reportNetwork } from '../../platform/__mocks__/network';
import { reloadApp } from '../../platform/reload';
import { userApi } from '../api/endpoints/userApi';
import { liveHome } from '../family/liveHome';
import { type FirmwareGate, firmwareGate, registerFirmwareGate } from '../firmwareGate';
import { type Notice, registerNoticePresenter } from '../notices';
import { panelRuntime } from '../panel/panelRuntime';
import { sessionStore } from '../session/sessionStore';
import { createFakeConnections } from './fakeConnections';
import type { OutgoingMessage } from '../model/types';
import { UserWebsocket } from './userWebsocket';

vi.mock('../../platform/appState');
vi.mock('../../platform/buildSettings');
vi.mock('../../platform/dataStore');
vi.mock('../../platform/network');
vi.mock('../../platform/randomId');
vi.mock('../../platform/reload');
vi.mock('../../platform/secureStore');

const toggle: OutgoingMessage = { command: 'update_state', pk: 7, index: 0, data: { value: 1 } };
const openGate = firmwareGate();

let network: ReturnType<typeof createFakeConnections>;
let client: UserWebsocket;
const latest = () => network.all.at(-1)!;
const receive = (message: object | string) =>
  latest().events.onMessage(typeof message === 'string' ? message : JSON.stringify(message));

/** A home with the lamp 7. */
function showHome(): void {
  const lamp = { pk: 7, name: 'Lamp', device: { pk: 70, device_id: 'lamp', channels: [] } };
  const zones = [{ pk: 1, name: 'Hall', registrations: [lamp] }];
  liveHome.takeHome({ pk: 1, name: 'Home', zones }, liveHome.moment());
  liveHome.show({ isShown: true, isConfirmed: true });
}

const state = () => {
  const { state: name, reason } = client.getConnectionSnapshot();
  return [name, reason];
};

beforeEach(async () => {
  vi.useFakeTimers();
  vi.spyOn(userApi, 'status').mockResolvedValue({ ok: true, data: {} });
  reportNetwork({ isConnected: true, isInternetReachable: null });
  changeApp('active');
  await sessionStore.signIn('secret/token', sessionStore.getSnapshot().generation);
  network = createFakeConnections();
  client = new UserWebsocket(network.open);
});

afterEach(() => {
  client.disconnect();
  liveHome.clear();
  registerFirmwareGate(openGate);
  panelRuntime.publish({ enabled: false });
  vi.restoreAllMocks();
  vi.useRealTimers();
});

describe('the connection', () => {
  it('opens one socket, with the token in its address', () => {
    client.connect();
    client.connect();
    expect(network.all.map(({ address }) => address)).toEqual([
      'ws://service.test/backend/ws/main_app/ws/user/?id=secret%2Ftoken',
    ]);
    expect(state()).toEqual(['connecting', null]);
    latest().accept();
    expect([client.connected, ...state()]).toEqual([true, 'connected', null]);
    client.disconnect();
    changeApp('background');
    changeApp('active');
    expect(network.all).toHaveLength(1);
  });

  it('waits for the network and for the foreground', async () => {
    reportNetwork({ isConnected: false });
    client.connect();
    expect(state()).toEqual(['offline', 'network-unavailable']);
    expect(network.all).toHaveLength(0);
    reportNetwork({ isConnected: true });
    expect(state()).toEqual(['reconnecting', null]);
    latest().accept();
    // Whoever hears that the person leaves still sends what is left to say.
    const unfollow = followApp(() => void client.send(toggle));
    changeApp('background');
    unfollow();
    await Promise.resolve();
    expect(latest().sent).toEqual([JSON.stringify(toggle)]);
    expect(state()).toEqual(['paused', 'app-inactive']);
    expect(latest().closed?.reason).toBe('app-inactive');
    changeApp('active');
    expect(network.all).toHaveLength(2);
    client.disconnect();
    changeApp('background');
    expect(client.connect()).toBe(false);
    expect(state()).toEqual(['paused', 'app-inactive']);
  });

  it('can be renewed by hand, also after the service refused it', () => {
    client.connect();
    latest().accept();
    client.reconnect();
    expect([state(), network.all.length]).toEqual([['reconnecting', 'manual-reconnect'], 2]);
    latest().end(4403);
    client.reconnect();
    latest().accept();
    expect([state(), network.all.length]).toEqual([['connected', null], 3]);
  });

  it('says that it failed when the platform refuses the address', () => {
    const refused = new UserWebsocket(() => {
      throw new SyntaxError('Invalid address');
    });
    expect(refused.connect()).toBe(false);
    expect(refused.getConnectionSnapshot()).toMatchObject({
      state: 'failed',
      reason: 'socket-create-failed',
    });
    refused.disconnect();
  });

  it('comes back by itself when it is lost', () => {
    client.connect();
    latest().accept();
    latest().end(1006);
    expect(client.getConnectionSnapshot()).toEqual({
      state: 'reconnecting',
      connected: false,
      retryCount: 1,
      reason: 'socket-closed',
    });
    vi.advanceTimersByTime(4000);
    latest().accept();
    expect(network.all).toHaveLength(2);
    expect(client.connected).toBe(true);
  });

  it.each([
    [4001, 'unauthenticated', 0],
    [4401, 'unauthenticated', 0],
    [4003, 'authenticated', 1],
    [4403, 'authenticated', 1],
  ])('ends for good when its reconnection is refused with %s', async (code, status, probes) => {
    client.connect();
    latest().accept();
    latest().end(1006);
    await vi.advanceTimersByTimeAsync(4000);
    latest().end(code);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(state()).toEqual(['unauthorized', 'auth-rejected']);
    expect(network.all).toHaveLength(2);
    expect(sessionStore.getSnapshot().status).toBe(status);
    expect(userApi.status).toHaveBeenCalledTimes(probes);
  });

  it('of a panel comes back at growing distances, once the service accepts the session', async () => {
    panelRuntime.publish({ enabled: true });
    client.connect();
    vi.mocked(userApi.status).mockResolvedValueOnce({ ok: true, data: {} });
    vi.mocked(userApi.status).mockResolvedValueOnce({
      ok: false,
      problem: 'TIMEOUT_ERROR',
      data: null,
    });
    latest().end(4403);
    await vi.advanceTimersByTimeAsync(5000);
    expect(network.all).toHaveLength(1);
    for (const [sockets, seconds] of [10, 20, 40].entries()) {
      await vi.advanceTimersByTimeAsync(seconds * 1000 - 1);
      expect(network.all).toHaveLength(sockets + 1);
      await vi.advanceTimersByTimeAsync(1);
      expect(network.all).toHaveLength(sockets + 2);
      latest().accept();
      latest().end(4403);
    }
    client.disconnect();
    await vi.advanceTimersByTimeAsync(600_000);
    expect(network.all).toHaveLength(4);
  });

  it('ends with the session, and a late refusal of the old one leaves the new one alone', async () => {
    client.connect();
    const old = latest();
    await sessionStore.signOut();
    expect(state()).toEqual(['idle', null]);
    await sessionStore.signIn('next', sessionStore.getSnapshot().generation);
    client.connect();
    old.end(4401);
    expect(sessionStore.getSnapshot().status).toBe('authenticated');
    expect(state()).toEqual(['connecting', null]);
  });

  it('tells its listeners only what changed', () => {
    const listener = vi.fn();
    client.subscribeConnection(listener);
    client.connect();
    latest().events.onError();
    latest().events.onError();
    expect(listener.mock.calls.map(([snapshot]) => snapshot.state)).toEqual([
      'idle',
      'connecting',
      'reconnecting',
    ]);
  });

  it('that died without a word is noticed, and replaced', async () => {
    const doubted = vi.fn();
    client.connect();
    latest().accept();
    showHome();
    const stop = liveHome.whenDoubted(doubted);
    receive({ command: 'new_state', registration: { pk: 7 } });
    await vi.advanceTimersByTimeAsync(33_000);
    expect([client.connected, ...state()]).toEqual([false, 'connected', 'no-answer']);
    // Whoever was removed from the home hears of none of its devices.
    expect(doubted).toHaveBeenCalledOnce();
    stop();
    receive({ command: 'new_state', registration: { pk: 7 } });
    expect([client.connected, ...state()]).toEqual([true, 'connected', null]);

    await vi.advanceTimersByTimeAsync(50_000);
    const question = '{"command":"get_state","pk":7}';
    expect(latest().sent).toEqual([question, question, question]);
    expect(latest().closed?.reason).toBe('no-answer');
    // Not at once: every home of the town may have noticed it now.
    expect(network.all).toHaveLength(1);
    await vi.advanceTimersByTimeAsync(4000);
    expect(network.all).toHaveLength(2);
  });

  it('that let somebody down is replaced at once, and they hear of it when the next press works', async () => {
    const press = () => client.send({ command: 'launch_scene', pk: 9 });
    const told = vi.fn();
    client.connect();
    latest().accept();
    showHome();
    expect(await press()).toMatchObject({ ok: true });
    void client.hasArrived().then(told);
    await vi.advanceTimersByTimeAsync(3000);
    expect([network.all.length, told.mock.calls]).toEqual([2, []]);
    latest().accept();
    await vi.advanceTimersByTimeAsync(0);
    expect(told.mock.calls).toEqual([[false]]);
    expect(await press()).toMatchObject({ ok: true });

    // Nobody waits until the silence is final, nor for the pause after a loss.
    receive({ command: 'new_state', registration: { pk: 7 } });
    await vi.advanceTimersByTimeAsync(33_000);
    for (const lose of [() => undefined, () => latest().end(1006)]) {
      lose();
      told.mockClear();
      const { length } = network.all;
      void press().then(told);
      await vi.advanceTimersByTimeAsync(0);
      expect([network.all.length, told.mock.calls]).toEqual([length + 1, []]);
      latest().accept();
      await vi.advanceTimersByTimeAsync(0);
      expect(told.mock.lastCall).toMatchObject([{ reason: 'not-connected' }]);
      expect(await press()).toMatchObject({ ok: true });
    }
  });

  it('that is dead never passes for one that carried a scene, however long it has been dead', async () => {
    const report = JSON.stringify({ command: 'new_state', registration: { pk: 7 } });
    let dead: unknown = null;
    let hasRun = false;
    const phone = new UserWebsocket((address, events) => {
      const connection = network.open(address, events);
      const line = latest();
      setTimeout(() => line.alive && line.accept(), 40);
      return {
        ...connection,
        send(text) {
          connection.send(text);
          if (line === dead) return;
          if (text.includes('launch_scene')) hasRun = true;
          else setTimeout(() => line.alive && events.onMessage(report), 40);
        },
      };
    });
    const press = async () => {
      hasRun = false;
      const sending = phone.send({ command: 'launch_scene', pk: 9 });
      const arriving = sending.then(({ ok }) => ok && phone.hasArrived());
      await vi.advanceTimersByTimeAsync(10_000);
      expect(await arriving).toBe(hasRun);
      return hasRun;
    };
    showHome();
    phone.connect();
    await vi.advanceTimersByTimeAsync(1000);
    for (let seconds = 0; seconds <= 60; seconds += 1) {
      dead = latest();
      await vi.advanceTimersByTimeAsync(seconds * 1000);
      await press();
      expect([seconds, await press()]).toEqual([seconds, true]);
    }
    phone.disconnect();
  });

  it('that is silent stands where the policy of a wall panel allows no question', async () => {
    client.connect();
    latest().accept();
    showHome();
    receive({ command: 'new_state', registration: { pk: 7 } });
    panelRuntime.publish({ enabled: true, status: 'loading' });
    await vi.advanceTimersByTimeAsync(100_000);
    expect([latest().sent, client.connected]).toEqual([[], true]);
  });

  it('needs a token', async () => {
    await sessionStore.signOut();
    expect(client.connect()).toBe(false);
    expect(state()).toEqual(['unauthorized', 'missing-token']);
  });
});

describe('sending', () => {
  const aborted = AbortSignal.abort();

  it('writes the command as it is meant', async () => {
    client.connect();
    latest().accept();
    expect(
      await client.send(JSON.parse('{"command":"update_state","pk":7,"index":0,"value":1}')),
    ).toEqual({ type: 'WS', ok: true });
    expect(latest().sent.map((text) => JSON.parse(text))).toEqual([
      { command: 'update_state', pk: 7, index: 0, data: {} },
    ]);
    expect(await client.send(toggle, { signal: aborted })).toMatchObject({
      type: 'Cancelled',
      cancelled: true,
    });
    expect(await client.send({ ...toggle, pk: -7 })).toEqual({ type: 'Mock', ok: true });
    expect(latest().sent).toHaveLength(1);
  });

  it('fails at once while the connection is down, and never later', async () => {
    client.connect();
    expect(await client.send(toggle)).toEqual({
      type: 'Unavailable',
      ok: false,
      reason: 'not-connected',
    });
    latest().accept();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(latest().sent).toEqual([]);
  });

  it.each([
    [toggle, { reason: 'not-connected' }],
    [
      { command: 'firmware_update' as const, pk: 7 },
      { reason: 'send-failed', uncertain: true },
    ],
  ])('renews the connection when writing %j fails', async (message, result) => {
    const attempt = { id: 1, pk: 7 };
    const forgetAttempt = vi.fn();
    registerFirmwareGate({ ...openGate, track: () => attempt, forgetAttempt });
    client.connect();
    latest().accept();
    vi.spyOn(latest().sent, 'push').mockImplementation(() => {
      throw new Error('broken pipe');
    });
    const sending = client.send(message);
    expect(forgetAttempt).toHaveBeenCalledWith(attempt);
    expect(state()).toEqual(['reconnecting', 'send-failed']);
    expect(network.all).toHaveLength(2);
    await vi.advanceTimersByTimeAsync(2000);
    expect(await sending).toEqual({ type: 'Unavailable', ok: false, ...result });
  });

  it('asks the firmware policy on a phone, the access policy on a panel', async () => {
    const refusal = {
      ok: false,
      type: 'FirmwareUpdateRequired',
      reason: 'firmware-required',
    } as const;
    const check = vi.fn<FirmwareGate['check']>(() => refusal);
    registerFirmwareGate({ ...openGate, check });
    expect(await client.send(toggle)).toBe(refusal);
    panelRuntime.publish({ enabled: true });
    expect(await client.send({ ...toggle, pk: -7 })).toMatchObject({
      type: 'PolicyDenied',
      reason: 'command-or-owner',
    });
    // Cut off, nobody is told that they may not.
    panelRuntime.publish({ network: false });
    expect(await client.send(toggle)).toMatchObject({ reason: 'not-connected' });
    panelRuntime.publish({ network: true });
    expect(check).toHaveBeenCalledOnce();
  });
});

describe('what comes in', () => {
  it('reaches those who follow the device, until the client disconnects', () => {
    const listener = vi.fn();
    const report = { command: 'new_state', registration: { pk: 7 } };
    client.subscribe('new_state', 7, listener);
    client.connect();
    receive(report);
    receive({ command: 'new_state', registration: { pk: 8 } });
    expect(listener.mock.calls).toEqual([[report]]);
    client.disconnect();
    client.connect();
    receive(report);
    expect(listener).toHaveBeenCalledOnce();
  });

  it('reaches the live home, from which a wall panel’s rules read it', () => {
    panelRuntime.publish({ enabled: true, status: 'ready' });
    showHome();
    client.connect();
    const channels = [{ index: 0, data: { value: 1 } }];
    receive({ command: 'new_state', registration: { pk: 7, device: { channels } } });
    receive({ command: 'settings_update', pk: 7, settings: { lock: 1 } });
    expect(liveHome.device(7)?.device).toMatchObject({ channels, settings: { lock: 1 } });
    expect(panelRuntime.getSnapshot().family).toBe(liveHome.getSnapshot().family);
    panelRuntime.publish({ status: 'loading' });
  });

  it('is shown only as far as it is text', () => {
    const notices: Notice[] = [];
    registerNoticePresenter((notice) => notices.push(notice));
    client.connect();
    receive({
      command: 'notification',
      message: 'Door open',
      description: { fa: 1 },
      type: 'danger',
    });
    receive({ command: 'notification', message: ['x'], description: null, type: 'danger' });
    receive({ command: 'notification', message: 'Hello', type: 7 });
    expect(notices).toEqual([
      { message: 'Door open', type: 'danger', canWait: true },
      { message: 'Hello', type: 'info', canWait: true },
    ]);
  });

  it('may restart the app, name an error or be broken', async () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
    const handleError = vi.fn(() => true);
    registerFirmwareGate({ ...openGate, handleError });
    const listener = vi.fn();
    client.subscribe('error', '*', listener);
    client.connect();
    receive({ command: 'error', code: 'FIRMWARE_UPDATE_REQUIRED' });
    expect([handleError.mock.calls.length, listener.mock.calls.length]).toEqual([1, 1]);
    receive('{');
    receive({ command: 'unheard' });
    expect(warn.mock.calls).toEqual([['Ignored malformed WebSocket message: invalid-json']]);
    receive({ command: 'refresh' });
    await vi.advanceTimersByTimeAsync(0);
    expect(reloadApp).toHaveBeenCalledWith('websocket-refresh');
  });
});
