import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { boundedRetryDelay, pollProvisioning } from './pollProvisioning';
import { createProvisioningRuntime, type ProvisioningRequest } from './provisioningRuntime';
import {
  PROVISIONING_ERROR,
  PROVISIONING_PHASE,
  type ProvisioningState,
} from './provisioningState';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

function begin() {
  const states: ProvisioningState[] = [];
  const runtime = createProvisioningRuntime({ onState: (state) => states.push(state) });
  runtime.transition(PROVISIONING_PHASE.CONNECTING);
  return { runtime, states };
}

/** A call that answers when it is told to, and remembers how it was asked. */
function heldRequest<Answer>() {
  const asked: (ProvisioningRequest & { answer: (answer: Answer) => void })[] = [];
  const ask = vi.fn(
    (request: ProvisioningRequest) =>
      new Promise<Answer>((resolve) => asked.push({ ...request, answer: resolve })),
  );
  return { ask, asked };
}

describe('a run', () => {
  it('pauses without taking anything back while the app is in the background', async () => {
    const { runtime } = begin();
    const { ask, asked } = heldRequest<string>();
    const outcome = runtime.request(ask, 5000);
    await pass(0);
    runtime.setAvailability({ appIsActive: false });
    expect(runtime.getState()).toMatchObject({ status: 'paused', pauseReason: 'app_inactive' });
    expect(asked[0]?.signal.aborted).toBe(false);
    asked[0]?.answer('here');
    await expect(outcome).resolves.toEqual({ kind: 'response', response: 'here' });

    // The next request waits.
    const next = vi.fn(async () => 'later');
    const later = runtime.request(next, 5000);
    await pass(60_000);
    expect(next).not.toHaveBeenCalled();
    runtime.setAvailability({ appIsActive: true });
    await expect(later).resolves.toMatchObject({ response: 'later' });
    expect(runtime.getState()).toMatchObject({ status: 'running', pauseReason: null });
  });

  it('takes back its request when the network goes, whatever the app does', async () => {
    const { runtime } = begin();
    const { ask, asked } = heldRequest();
    const outcome = runtime.request(ask, 5000);
    await pass(0);
    runtime.setAvailability({ appIsActive: false, networkIsAvailable: false });
    expect(asked[0]?.signal.aborted).toBe(true);
    await expect(outcome).resolves.toEqual({ kind: 'interrupted', reason: 'app_inactive' });
    runtime.setAvailability({ appIsActive: true });
    expect(runtime.getState().pauseReason).toBe('network_unavailable');
  });

  it('does not count time without a network towards a wait', async () => {
    const { runtime } = begin();
    const startedAt = Date.now();
    const ended = runtime.wait(3000).then(() => Date.now() - startedAt);
    await pass(1000);
    runtime.setAvailability({ networkIsAvailable: false });
    await pass(60_000);
    runtime.setAvailability({ networkIsAvailable: true });
    await pass(5000);
    await expect(ended).resolves.toBe(63_000);
  });

  it('hands a time-out and an exception on as answers', async () => {
    const { runtime } = begin();
    const { ask, asked } = heldRequest();
    const late = runtime.request(ask, 5000);
    await pass(5000);
    await expect(late).resolves.toMatchObject({ response: { problem: 'TIMEOUT_ERROR' } });
    expect(asked[0]?.signal.aborted).toBe(true);
    const exception = new Error('broken');
    const broken = runtime.request(() => {
      throw exception;
    }, 5000);
    await expect(broken).resolves.toMatchObject({
      response: { ok: false, problem: 'CLIENT_ERROR', exception },
    });
  });

  it('asks one thing at a time', async () => {
    const { runtime } = begin();
    void runtime.request(heldRequest().ask, 5000);
    await pass(0);
    await expect(runtime.request(async () => 1, 5000)).rejects.toThrow('only one active request');
  });

  it('ends everything at once and says nothing more', async () => {
    const { runtime, states } = begin();
    const { ask, asked } = heldRequest();
    const outcome = runtime.request(ask, 5000);
    const wait = runtime.wait(1000);
    await pass(0);
    const told = states.length;
    runtime.dispose();
    expect(asked[0]?.signal.aborted).toBe(true);
    await expect(outcome).resolves.toMatchObject({ kind: 'cancelled' });
    await expect(wait).resolves.toBe(false);
    runtime.succeed();
    runtime.setAvailability({ networkIsAvailable: false });
    expect(states).toHaveLength(told);
    expect(runtime.isCurrent()).toBe(false);
  });

  it('never pauses an outcome', () => {
    const { runtime } = begin();
    runtime.fail(PROVISIONING_ERROR.DUPLICATE);
    runtime.setAvailability({ networkIsAvailable: false });
    expect(runtime.getState()).toMatchObject({ status: 'failed', errorCode: 'duplicate' });
  });
});

describe('asking until an answer decides', () => {
  const poll = {
    phase: PROVISIONING_PHASE.CONNECTING,
    deadlineMs: 10_000,
    requestTimeoutMs: 5000,
    timeoutCode: PROVISIONING_ERROR.CONNECTION_TIMEOUT,
  };
  const retry = () => ({ type: 'retry' }) as const;

  it('judges an answer that was asked for in time, even after the deadline', async () => {
    const { runtime } = begin();
    const { ask, asked } = heldRequest<string>();
    const result = pollProvisioning(runtime, {
      ...poll,
      request: ask,
      evaluate: (answer) => ({ type: 'success', data: answer }),
    });
    await pass(0);
    // The answer comes while somebody looks at the settings of the phone.
    runtime.setAvailability({ appIsActive: false });
    asked[0]?.answer('found');
    await pass(60_000);
    runtime.setAvailability({ appIsActive: true });
    await expect(result).resolves.toMatchObject({ ok: true, data: 'found' });
  });

  it('goes on by itself after an interruption, which was no attempt', async () => {
    const { runtime } = begin();
    const { ask, asked } = heldRequest<string>();
    const evaluate = vi.fn(() => ({ type: 'success', data: null }) as const);
    const result = pollProvisioning(runtime, { ...poll, request: ask, evaluate });
    await pass(2000);
    runtime.setAvailability({ networkIsAvailable: false });
    await pass(3000);
    expect(ask).toHaveBeenCalledTimes(1);
    runtime.setAvailability({ networkIsAvailable: true });
    await pass(0);
    asked[1]?.answer('found');
    await expect(result).resolves.toMatchObject({ ok: true });
    expect(evaluate).toHaveBeenCalledExactlyOnceWith('found', { attempt: 1, elapsed: 5000 });
  });

  it('gives up at the deadline, and says no more than 0.95 until then', async () => {
    const { runtime, states } = begin();
    const { ask, asked } = heldRequest<string>();
    const result = pollProvisioning(runtime, { ...poll, request: ask, evaluate: retry });
    await pass(20_000);
    await expect(result).resolves.toEqual({
      ok: false,
      timedOut: true,
      errorCode: 'connection_timeout',
    });
    // The last request gets only the time that is left.
    expect(asked.map(({ timeout }) => timeout)).toEqual([5000, 4000]);
    expect(Math.max(...states.map(({ progress }) => progress))).toBe(0.95);
  });

  it('has a moment left for whoever comes back after the deadline', async () => {
    const { runtime } = begin();
    const ask = vi.fn(async () => 'nobody here');
    const startedAt = Date.now();
    const seconds = pollProvisioning(runtime, { ...poll, request: ask, evaluate: retry }).then(
      () => (Date.now() - startedAt) / 1000,
    );
    await pass(4500);
    runtime.setAvailability({ appIsActive: false });
    await pass(55_500);
    expect(ask).toHaveBeenCalledTimes(5);
    runtime.setAvailability({ appIsActive: true });
    await pass(60_000);
    await expect(seconds).resolves.toBe(75);
  });

  it.each([-3_600_000, 3_600_000])(
    'keeps its deadline when the phone corrects its time by %i ms',
    async (correction) => {
      const { runtime } = begin();
      const ask = vi.fn(async () => 'nobody here');
      const ended = vi.fn();
      void pollProvisioning(runtime, { ...poll, request: ask, evaluate: retry }).then(ended);
      await pass(poll.deadlineMs / 2);
      vi.setSystemTime(Date.now() + correction);
      await pass(poll.deadlineMs / 2 - 1);
      expect(ended).not.toHaveBeenCalled();
      await pass(2000);
      expect(ended).toHaveBeenCalledOnce();
    },
  );

  it('does not ask when the first delay takes all its time', async () => {
    const { runtime } = begin();
    const { ask } = heldRequest();
    const result = pollProvisioning(runtime, {
      ...poll,
      initialDelayMs: 10_000,
      request: ask,
      evaluate: retry,
    });
    await pass(10_000);
    await expect(result).resolves.toMatchObject({ timedOut: true });
    expect(ask).not.toHaveBeenCalled();
  });

  it.each([
    { policy: { initialDelayMs: 1000 }, delays: [1000, 1000, 1000, 1000] },
    {
      policy: { initialDelayMs: 1000, maximumDelayMs: 3000, backoffFactor: 1.5 },
      delays: [1000, 1000, 1500, 2250],
    },
    {
      policy: { initialDelayMs: 2000, maximumDelayMs: 3000, backoffFactor: 2 },
      delays: [2000, 2000, 3000, 3000],
    },
  ])('waits longer each time, up to a limit: $delays', ({ policy, delays }) => {
    expect([0, 1, 2, 3].map((attempt) => boundedRetryDelay(attempt, policy))).toEqual(delays);
  });
});
