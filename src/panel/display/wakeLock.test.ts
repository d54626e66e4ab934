import { beforeEach, describe, expect, it, vi } from 'vitest';
import * as appState from '../../platform/__mocks__/appState';
import { keepAwake, letSleep } from '../../platform/keepAwake';
import { createWakeLock } from './wakeLock';

vi.mock('../../platform/appState');
vi.mock('../../platform/keepAwake', () => ({ keepAwake: vi.fn(), letSleep: vi.fn() }));

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const settled = () => wait(10);

let calls: string[] = [];
beforeEach(() => {
  calls = [];
  appState.change('active');
  vi.mocked(keepAwake).mockImplementation(async () => {
    await wait(1);
    calls.push('on');
  });
  vi.mocked(letSleep).mockImplementation(async () => void calls.push('off'));
});

describe('the wake lock of a panel', () => {
  it('survives that the start-up view lets go after the running app has taken it', async () => {
    const lock = createWakeLock();
    const releaseView = lock.hold();
    await settled();
    const releaseApp = lock.hold();
    releaseView();
    await settled();
    expect(calls).toEqual(['on']);
    releaseApp();
    await settled();
    expect(calls).toEqual(['on', 'off']);
  });

  it('lets go in the background, however long the system took to grant it', async () => {
    const release = createWakeLock().hold();
    // The system has been asked by now, and has not answered.
    await Promise.resolve();
    appState.change('background');
    await settled();
    expect(calls).toEqual(['on', 'off']);
    appState.change('active');
    await settled();
    expect(calls).toEqual(['on', 'off', 'on']);
    release();
  });

  it('lets go also after a refusal', async () => {
    vi.mocked(keepAwake).mockRejectedValue(new Error('no activity'));
    const release = createWakeLock().hold();
    await settled();
    release();
    await settled();
    expect(calls).toEqual(['off']);
  });
});
