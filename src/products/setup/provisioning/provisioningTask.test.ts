import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { NetworkState } from '../../../platform/network';
import { change as changeApp } from '../../../platform/__mocks__/appState';
import { report } from '../../../platform/__mocks__/network';
import { isProvisioningNetworkAvailable, type ProvisioningNetworkMode } from './availability';
import type { ProvisioningRuntime } from './provisioningRuntime';
import { createTaskRunner } from './provisioningTask';

vi.mock(import('../../../platform/appState'));
vi.mock(import('../../../platform/network'));

const turn = () => new Promise((resolve) => setTimeout(resolve, 0));
const settings = { enabled: true, initialPhase: 'connecting', networkMode: 'local' } as const;

beforeEach(() => {
  changeApp('active');
  report({ type: 'wifi', isConnected: true, isInternetReachable: null });
});

function begin() {
  const runtimes: ProvisioningRuntime[] = [];
  const runner = createTaskRunner('connecting');
  runner.configure(async (runtime) => void runtimes.push(runtime));
  return { runner, runtimes, stop: runner.start(settings) };
}

describe('the task of a step', () => {
  it('follows the app and the network that it needs, and only its latest run is heard', async () => {
    const { runner, runtimes, stop } = begin();
    await turn();
    report({ isInternetReachable: false });
    expect(runner.getSnapshot()).toMatchObject({ phase: 'connecting', status: 'running' });
    report({ type: 'none', isConnected: false });
    expect(runner.getSnapshot().pauseReason).toBe('network_unavailable');
    changeApp('background');
    report({ type: 'wifi', isConnected: true });
    expect(runner.getSnapshot().pauseReason).toBe('app_inactive');
    changeApp('active');

    runtimes[0]?.fail('connection_timeout');
    runner.restart();
    expect(runner.getSnapshot()).toMatchObject({ status: 'running', attempt: 0, progress: 0 });
    await turn();
    runtimes[0]?.succeed();
    expect(runner.getSnapshot().status).toBe('running');

    stop();
    runtimes[1]?.succeed();
    changeApp('background');
    expect(runner.getSnapshot().status).toBe('running');
  });

  it('fails when its task throws, and does nothing while it is not enabled', async () => {
    const { runner } = begin();
    const exception = new Error('broken');
    const task = vi.fn(() => Promise.reject(exception));
    runner.configure(task);
    runner.start({ ...settings, enabled: false });
    await turn();
    expect(task).not.toHaveBeenCalled();
    runner.restart();
    runner.start(settings);
    await turn();
    expect(runner.getSnapshot()).toMatchObject({ errorCode: 'client_error', data: { exception } });
  });
});

const wifi: NetworkState = {
  type: 'wifi',
  isConnected: true,
  isInternetReachable: null,
  ssid: null,
};

it.each<[Partial<NetworkState> | null, Record<ProvisioningNetworkMode, boolean>]>([
  [null, { any: true, local: true, internet: true }],
  [{ isConnected: null }, { any: true, local: true, internet: true }],
  [{ isInternetReachable: false }, { any: true, local: true, internet: false }],
  [{ isConnected: false }, { any: true, local: false, internet: false }],
  [
    { type: 'none', isConnected: null },
    { any: true, local: false, internet: true },
  ],
])('knows whether a network serves a step: %j', (change, expected) => {
  const network = change && { ...wifi, ...change };
  expect({
    any: isProvisioningNetworkAvailable(network, 'any'),
    local: isProvisioningNetworkAvailable(network, 'local'),
    internet: isProvisioningNetworkAvailable(network, 'internet'),
  }).toEqual(expected);
});
