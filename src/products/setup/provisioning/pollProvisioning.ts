import type { ApiFailure } from '../../../core/api/response';
import type { ProvisioningRequest, ProvisioningRuntime } from './provisioningRuntime';
import {
  PROVISIONING_TIMING,
  type ProvisioningError,
  type ProvisioningPhase,
  steadyTime,
} from './provisioningState';

export interface ProvisioningRetryPolicy {
  initialDelayMs: number;
  /** Without it the delay never grows. */
  maximumDelayMs?: number;
  backoffFactor?: number;
}

/** What one answer means. */
export type ProvisioningDecision<Data> =
  | { type: 'success'; data: Data }
  | { type: 'failure'; errorCode: ProvisioningError; data?: unknown }
  | {
      type: 'retry';
      delayMs?: number;
      /** What this answer says of the trouble, should no later one decide. */
      errorCode?: ProvisioningError;
    };

export interface ProvisioningCancelled {
  ok: false;
  cancelled: true;
}

export interface ProvisioningFailed {
  ok: false;
  cancelled?: false;
  errorCode: ProvisioningError;
  timedOut?: true;
  data?: unknown;
  response?: unknown;
}

export type ProvisioningPollResult<Data> =
  { ok: true; data: Data; response: unknown } | ProvisioningFailed | ProvisioningCancelled;

export interface ProvisioningPoll<Answer, Data> {
  phase: ProvisioningPhase;
  request: (request: ProvisioningRequest) => Promise<Answer>;
  evaluate: (
    answer: NoInfer<Answer> | ApiFailure,
    state: { attempt: number; elapsed: number },
  ) => ProvisioningDecision<Data>;
  /**
   * Counted by the clock from the start, with pauses and the first delay. Who comes back from a pause
   * late still has a moment: the phone has often just joined the network that was missing.
   */
  deadlineMs: number;
  requestTimeoutMs: number;
  initialDelayMs?: number;
  retry?: ProvisioningRetryPolicy;
  timeoutCode: ProvisioningError;
}

const MOST_PROGRESS = 0.95;
const CANCELLED: ProvisioningCancelled = { ok: false, cancelled: true };

export function boundedRetryDelay(
  attempt: number,
  { initialDelayMs, maximumDelayMs = initialDelayMs, backoffFactor = 1 }: ProvisioningRetryPolicy,
): number {
  const delay = Math.round(initialDelayMs * backoffFactor ** Math.max(0, attempt - 1));
  return Math.min(maximumDelayMs, delay);
}

export function provisioningProgress(
  startedAt: number,
  deadlineMs: number,
  now = steadyTime(),
): number {
  if (deadlineMs <= 0) return 0;
  return Math.min(MOST_PROGRESS, Math.max(0, (now - startedAt) / deadlineMs));
}

/** Asks again and again until an answer decides or the time is over. An answer counts however late it comes. */
export async function pollProvisioning<Answer, Data>(
  runtime: ProvisioningRuntime,
  {
    phase,
    request,
    evaluate,
    deadlineMs,
    requestTimeoutMs,
    initialDelayMs = 0,
    retry = { initialDelayMs: PROVISIONING_TIMING.INITIAL_RETRY_MS },
    timeoutCode,
  }: ProvisioningPoll<Answer, Data>,
): Promise<ProvisioningPollResult<Data>> {
  let trouble: ProvisioningError | null = null;
  runtime.transition(phase);
  const startedAt = runtime.now();
  const timeLeft = () => {
    const end = Math.max(
      startedAt + deadlineMs,
      runtime.resumedAt() + PROVISIONING_TIMING.RESUMED_MS,
    );
    return end - runtime.now();
  };
  if (initialDelayMs > 0 && !(await runtime.wait(initialDelayMs))) return CANCELLED;

  let attempt = 0;
  while (await runtime.waitUntilAvailable()) {
    const left = timeLeft();
    if (left <= 0) return { ok: false, timedOut: true, errorCode: trouble ?? timeoutCode };
    const outcome = await runtime.request(request, Math.max(1, Math.min(requestTimeoutMs, left)));
    if (outcome.kind === 'cancelled') return CANCELLED;
    // The network went away under the question: it is asked again, and was no attempt.
    if (outcome.kind === 'interrupted') continue;
    if (!(await runtime.waitUntilAvailable())) return CANCELLED;

    attempt += 1;
    const elapsed = runtime.now() - startedAt;
    runtime.report({
      attempt,
      progress: provisioningProgress(startedAt, deadlineMs, runtime.now()),
    });
    const { response } = outcome;
    const decision = evaluate(response, { attempt, elapsed });
    if (decision.type === 'success') return { ok: true, data: decision.data, response };
    if (decision.type === 'failure') {
      return { ok: false, errorCode: decision.errorCode, data: decision.data, response };
    }
    // The last question is often cut short by the deadline: its silence says nothing.
    if (decision.errorCode || left >= requestTimeoutMs) trouble = decision.errorCode ?? null;
    runtime.report({ errorCode: trouble });
    const delay = decision.delayMs ?? boundedRetryDelay(attempt, retry);
    if (!(await runtime.wait(Math.min(delay, timeLeft())))) return CANCELLED;
  }
  return CANCELLED;
}
