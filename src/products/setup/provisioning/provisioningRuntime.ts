import type { ApiFailure } from '../../../core/api/response';
import {
  createProvisioningState,
  PROVISIONING_ERROR,
  PROVISIONING_PAUSE,
  PROVISIONING_PHASE,
  PROVISIONING_STATUS,
  type ProvisioningError,
  type ProvisioningPause,
  type ProvisioningPhase,
  type ProvisioningState,
  type ProvisioningStatus,
  steadyTime,
} from './provisioningState';

/** What a request gets, to pass on to its HTTP call. */
export interface ProvisioningRequest {
  signal: AbortSignal;
  /** Milliseconds. */
  timeout: number;
}

type Interruption =
  { kind: 'interrupted'; reason: ProvisioningPause } | { kind: 'cancelled'; reason: 'cancelled' };

/** A time-out or an exception is an answer like any other: whoever asked judges it. */
export type ProvisioningRequestOutcome<Answer> =
  { kind: 'response'; response: Answer | ApiFailure } | Interruption;

type Timer = ReturnType<typeof setTimeout>;

interface Availability {
  appIsActive?: boolean;
  networkIsAvailable?: boolean;
}

interface RuntimeOptions {
  onState?: (state: ProvisioningState) => void;
  /** Milliseconds. */
  now?: () => number;
  schedule?: (callback: () => void, milliseconds: number) => Timer;
  unschedule?: (timer: Timer) => void;
}

export type ProvisioningRuntime = ReturnType<typeof createProvisioningRuntime>;

const FINAL: readonly ProvisioningStatus[] = [
  PROVISIONING_STATUS.SUCCEEDED,
  PROVISIONING_STATUS.FAILED,
  PROVISIONING_STATUS.CANCELLED,
];

export const interruptedOutcome = (reason: ProvisioningPause | 'cancelled'): Interruption =>
  reason === 'cancelled' ? { kind: 'cancelled', reason } : { kind: 'interrupted', reason };

const failure = (problem: ApiFailure['problem'], exception?: unknown): ApiFailure => ({
  ok: false,
  status: null,
  problem,
  data: null,
  ...(exception !== undefined && { exception }),
});

/**
 * Carries one run of one task: its state, its waits and its requests. It pauses while the app is in
 * the background, and while the network is gone, which also takes back the request under way.
 */
export function createProvisioningRuntime({
  onState = () => undefined,
  now = steadyTime,
  schedule = setTimeout,
  unschedule = clearTimeout,
}: RuntimeOptions = {}) {
  let state = createProvisioningState(PROVISIONING_PHASE.IDLE, now());
  let isEnded = false;
  let appIsActive = true;
  let networkIsAvailable = true;
  let resumedAt = -Infinity;
  let activeRequest: AbortController | null = null;
  const waiters = new Set<(isAvailable: boolean) => void>();
  const listeners = new Set<(interruption: Interruption) => void>();

  const pauseReason = (): ProvisioningPause | null => {
    if (!appIsActive) return PROVISIONING_PAUSE.APP_INACTIVE;
    return networkIsAvailable ? null : PROVISIONING_PAUSE.NETWORK_UNAVAILABLE;
  };

  function report(patch: Partial<ProvisioningState>): ProvisioningState {
    if (isEnded) return state;
    state = { ...state, ...patch };
    onState(state);
    return state;
  }

  function interrupt(reason: ProvisioningPause | 'cancelled'): void {
    activeRequest?.abort();
    const told = [...listeners];
    listeners.clear();
    told.forEach((tell) => tell(interruptedOutcome(reason)));
  }

  function release(isAvailable: boolean): void {
    const released = [...waiters];
    waiters.clear();
    released.forEach((go) => go(isAvailable));
  }

  /** Whichever comes first: the outcome, the end of the time, or an interruption. */
  async function within<Outcome = never>(
    milliseconds: number,
    outcome?: Promise<Outcome>,
  ): Promise<Outcome | Interruption | { kind: 'timeout' }> {
    let stop = () => {};
    const end = new Promise<Interruption | { kind: 'timeout' }>((resolve) => {
      const timer = schedule(() => resolve({ kind: 'timeout' }), milliseconds);
      listeners.add(resolve);
      stop = () => {
        unschedule(timer);
        listeners.delete(resolve);
      };
    });
    const first = await Promise.race(outcome ? [outcome, end] : [end]);
    stop();
    return first;
  }

  /** False when the run ended meanwhile. */
  async function waitUntilAvailable(): Promise<boolean> {
    while (!isEnded && pauseReason()) {
      await new Promise<boolean>((resolve) => waiters.add(resolve));
    }
    return !isEnded;
  }

  /** Time without the network does not count. False when the run ended meanwhile. */
  async function wait(milliseconds: number): Promise<boolean> {
    let left = Math.max(0, milliseconds);
    while (!isEnded && left > 0) {
      if (!(await waitUntilAvailable())) return false;
      const startedAt = now();
      const { kind } = await within(left);
      if (kind === 'timeout') break;
      left -= Math.max(0, now() - startedAt);
    }
    return !isEnded;
  }

  async function request<Answer>(
    ask: (request: ProvisioningRequest) => Promise<Answer>,
    timeout: number,
  ): Promise<ProvisioningRequestOutcome<Answer>> {
    if (!(await waitUntilAvailable())) return interruptedOutcome('cancelled');
    if (activeRequest) throw new Error('Provisioning runtime permits only one active request');
    const controller = new AbortController();
    activeRequest = controller;
    const answer = Promise.resolve()
      .then(() => ask({ signal: controller.signal, timeout }))
      .then(
        (response) => ({ kind: 'response' as const, response }),
        (exception: unknown) => ({ kind: 'exception' as const, exception }),
      );
    const first = await within(timeout, answer);
    if (first.kind !== 'response') controller.abort();
    activeRequest = null;
    if (isEnded) return interruptedOutcome('cancelled');
    if (first.kind === 'timeout') return { kind: 'response', response: failure('TIMEOUT_ERROR') };
    if (first.kind === 'exception') {
      return { kind: 'response', response: failure('CLIENT_ERROR', first.exception) };
    }
    return first;
  }

  function transition(
    phase: ProvisioningPhase,
    patch: Partial<ProvisioningState> = {},
  ): ProvisioningState {
    const reason = pauseReason();
    return report({
      phase,
      status: reason ? PROVISIONING_STATUS.PAUSED : PROVISIONING_STATUS.RUNNING,
      pauseReason: reason,
      errorCode: null,
      ...(phase !== state.phase && { phaseStartedAt: now(), attempt: 0, progress: 0 }),
      ...patch,
    });
  }

  function cancel(errorCode: ProvisioningError = PROVISIONING_ERROR.CANCELLED, publish = true) {
    if (isEnded) return;
    interrupt('cancelled');
    release(false);
    if (publish) {
      const { CANCELLED } = PROVISIONING_STATUS;
      report({ phase: CANCELLED, status: CANCELLED, errorCode });
    }
    isEnded = true;
  }

  return {
    getState: () => state,
    /** False once the run was cancelled or disposed: nothing that it still does may have an effect. */
    isCurrent: () => !isEnded,
    now,
    /** When the latest pause ended. */
    resumedAt: () => resumedAt,

    setAvailability(next: Availability): void {
      const wasPaused = pauseReason() !== null;
      appIsActive = next.appIsActive ?? appIsActive;
      networkIsAvailable = next.networkIsAvailable ?? networkIsAvailable;
      const reason = pauseReason();
      if (!reason) {
        if (wasPaused) resumedAt = now();
        if (state.status === PROVISIONING_STATUS.PAUSED) {
          report({ status: PROVISIONING_STATUS.RUNNING, pauseReason: null });
        }
        return release(true);
      }
      if (!FINAL.includes(state.status)) {
        report({ status: PROVISIONING_STATUS.PAUSED, pauseReason: reason });
      }
      if (!networkIsAvailable) interrupt(reason);
    },

    waitUntilAvailable,
    wait,
    request,
    transition,
    report,

    succeed: (data: unknown = null) =>
      report({
        phase: PROVISIONING_PHASE.SUCCEEDED,
        status: PROVISIONING_STATUS.SUCCEEDED,
        progress: 1,
        errorCode: null,
        data,
      }),

    fail: (errorCode: ProvisioningError, data: unknown = null) =>
      report({
        phase: PROVISIONING_PHASE.FAILED,
        status: PROVISIONING_STATUS.FAILED,
        progress: 1,
        errorCode,
        data,
      }),

    cancel,
    /** Ends the run without a word. */
    dispose: () => cancel(PROVISIONING_ERROR.CANCELLED, false),
  };
}
