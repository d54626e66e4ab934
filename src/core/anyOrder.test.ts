import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { change as changeApp } from '../platform/__mocks__/appState';
import { entries } from '../platform/__mocks__/dataStore';
import { report as reportNetwork } from '../platform/__mocks__/network';
import { secrets } from '../platform/__mocks__/secureStore';
import { liveHome } from './family/liveHome';
import { channelVersion } from './model/channelVersion';
import type { Registration } from './model/types';
import { panelRuntime } from './panel/panelRuntime';
import { createSelectedFamily } from './selection/createSelectedFamily';
import { homesOfService } from './selection/homesOfService';
import { sessionStore } from './session/sessionStore';
import { createFakeChance } from './shapes/fakeChance';
import { createFakeConnections } from './socket/fakeConnections';
import { UserWebsocket } from './socket/userWebsocket';

vi.mock('../platform/appState');
vi.mock('../platform/buildSettings');
vi.mock('../platform/dataStore');
vi.mock('../platform/network');
vi.mock('../platform/randomId');
vi.mock('../platform/reload');
vi.mock('../platform/secureStore');

/** Whatever order things happen in must hold. `SEED=… npm test unit anyOrder` repeats a run. */
const { seed, roll, pick } = createFakeChance();
const STEPS = 5000;

const LAMP = 7;

/** The service. It answers when a step says so, with what was true when it was asked. */
let version = 9007199254740990n;
let calls: { token: string; signal: AbortSignal; answer: (status: number) => void }[] = [];
const frames: string[] = [];
const network = createFakeConnections();

const lampAsJson = () =>
  `{"pk":${LAMP},"name":"Lamp","device":{"pk":70,"device_id":"lamp","ui_type":2,` +
  `"channels":[{"index":0,"version":${version},"data":{"value":"${version}"}}]}}`;

function serve(address: string, { headers, signal }: { headers: Headers; signal: AbortSignal }) {
  const token = new Headers(headers).get('Authorization') ?? '';
  const pk = Number(address.split('/').at(-1));
  const body = address.includes('zone/list')
    ? `[{"pk":${pk},"permission":{"level":1}}]`
    : `{"pk":${pk},"name":"${token}","zones":[{"pk":${pk},"name":"Hall","registrations":[${lampAsJson()}]}]}`;
  return new Promise<Response>((resolve, reject) => {
    signal.addEventListener('abort', () => reject(signal.reason));
    const call = {
      token,
      signal,
      answer(status: number) {
        calls = calls.filter((other) => other !== call);
        resolve(new Response(status === 200 ? body : '{}', { status }));
      },
    };
    calls.push(call);
  });
}

/** The signed-in part of the app: a home, the socket, and the card of one lamp. */
interface Stack {
  generation: number;
  token: string;
  home: ReturnType<typeof createSelectedFamily>;
  /** The newest version of the lamp that its readers saw. */
  newest: bigint;
  unmount: () => void;
}
let stack: Stack | null = null;
let reportsHeard = 0;
const socket = new UserWebsocket(network.open);

const versionOf = ({ device }: Registration) =>
  channelVersion(Object.values(device.channels)[0]?.version) ?? 0n;

/** Screens follow the session a moment later than it changes: this is a step of its own. */
function mountScreens(): void {
  const { generation, status, token } = sessionStore.getSnapshot();
  if (stack?.generation === generation) return;
  stack?.unmount();
  stack = null;
  if (status !== 'authenticated' || !token) return;
  const home = createSelectedFamily({
    ...homesOfService(),
    home: liveHome,
    panel: panelRuntime,
  });
  const mounted: Stack = { generation, token, home, newest: 0n, unmount: home.start() };
  socket.subscribe('new_state', LAMP, () => (reportsHeard += 1));
  socket.connect();
  stack = mounted;
}

function deliver(connection = pick(network.all), frame = pick(frames)): void {
  const heard = reportsHeard;
  if (connection && frame) connection.events.onMessage(frame);
  if (!connection?.alive) expect(reportsHeard).toBe(heard);
}

/** Once the session has changed, nobody presses anything on the screens of the old one. */
const screens = () =>
  stack && sessionStore.isCurrent(stack.generation) ? stack.home.operations : null;

const latest = () => network.all.findLast(({ alive }) => alive);

/** As the start-up does it: the home goes with its session. */
sessionStore.subscribe(({ token }) => token || liveHome.clear());

let signIns = 0;
const changeSession = [
  () => sessionStore.signIn(`token-${(signIns += 1)}`, sessionStore.getSnapshot().generation),
  () => (roll(3) ? undefined : sessionStore.signOut()),
  async () => {
    const restored = await sessionStore.restore();
    if (restored.ok) sessionStore.confirmRestore(restored.generation);
  },
];

/** How often each happens, beside the others. */
const steps: Record<string, [weight: number, step: () => unknown]> = {
  changeSession: [2, () => pick(changeSession)?.()],
  mountScreens: [8, mountScreens],
  accept: [6, () => latest()?.accept()],
  drop: [1, () => latest()?.end(pick([1001, 1006, 1006, 4401, 4403]) ?? 1006)],
  network: [2, () => reportNetwork({ isConnected: roll(8) > 0 })],
  foreground: [2, () => changeApp(roll(8) ? 'active' : 'background')],
  change: [
    5,
    () => {
      version += 1n;
      frames.push(`{"command":"new_state","registration":${lampAsJson()}}`);
    },
  ],
  deliver: [5, () => deliver(latest(), pick(frames.slice(-5)))],
  deliverLate: [3, () => deliver(pick(network.all), pick(frames))],
  loadHome: [3, () => void screens()?.loadFamily({ pk: 1 + roll(2), name: '' })],
  refreshHome: [2, () => void screens()?.refreshSelectedFamily()],
  cancel: [1, () => screens()?.cancelFamilyRequest()],
  answer: [12, () => pick(calls)?.answer(200)],
  refuse: [1, () => pick(calls)?.answer(pick([401, 403, 404, 500, 502]) ?? 500)],
  wait: [2, () => vi.advanceTimersByTimeAsync(roll(12_000))],
};
const bag = Object.entries(steps).flatMap(([name, [weight]]) => Array<string>(weight).fill(name));

function check(): void {
  const { token, status } = sessionStore.getSnapshot();
  const alive = network.all.filter((connection) => connection.alive);
  expect(alive.length).toBeLessThanOrEqual(1);
  alive.forEach(({ address }) => expect(address.split('=')[1]).toBe(token));
  calls = calls.filter(({ signal }) => !signal.aborted);
  calls.forEach((call) => expect(call.token).toBe(`Token ${token}`));
  if (status === 'unauthenticated') {
    expect([secrets.has('authToken'), entries.has('selected_family')]).toEqual([false, false]);
  }
  if (!stack) return;
  const { family } = liveHome.getSnapshot();
  const lamp = liveHome.device(LAMP);
  expect(lamp === null).toBe(family === null);
  if (!family || !lamp) return;
  expect(family.name).toBe(`Token ${stack.token}`);
  expect(family.zones[0]?.registrations[0]).toBe(lamp);
  expect(versionOf(lamp)).toBeGreaterThanOrEqual(stack.newest);
  stack.newest = versionOf(lamp);
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', serve);
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it(`holds whatever the order of events (seed ${seed})`, async () => {
  const taken: string[] = [];
  for (let count = 0; count < STEPS; count += 1) {
    const name = pick(bag) ?? 'wait';
    taken.push(name);
    try {
      void steps[name]?.[1]();
      await vi.advanceTimersByTimeAsync(0);
      check();
    } catch (error) {
      throw new Error(`Seed ${seed}, step ${count}, after ${taken.slice(-12).join(', ')}`, {
        cause: error,
      });
    }
  }
  expect(reportsHeard).toBeGreaterThan(50);
});
