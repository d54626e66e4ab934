import type { ApiRequestOptions } from '../../core/api/response';
import { createGeneration } from '../../core/shapes/generation';
import { createRetry } from '../../core/shapes/retry';
import { PASSING_STATES, STARTUP_STATES, type StartupState, type StartupStatus } from './states';

export interface Run {
  isCurrent(): boolean;
  /** A newer run breaks off the requests of this one. */
  options: ApiRequestOptions;
}

/** How a step ends the run; `null` lets the next step follow, unless the run has been overtaken. */
export type Ending = StartupState | null;
export type Step = (run: Run) => Promise<Ending>;
export type MakeSteps = (run: Run) => Step[];

interface Ports {
  /** What the screen shows now. */
  status: () => StartupStatus;
  onEnd: (ending: StartupState) => void;
}

/** Takes one step of the start after the other, and begins again after a failure that can pass. */
export function createRuns({ status, onEnd }: Ports) {
  const runs = createGeneration();
  const retry = createRetry(repeat);
  let requests = new AbortController();
  let latest: MakeSteps = () => [];

  /** Tries again after a failure that can pass, which the screen shows until there is other news. */
  function repeat(): void {
    if (PASSING_STATES.has(status())) void attempt();
  }

  async function attempt(): Promise<void> {
    const number = runs.next();
    retry.stop();
    requests.abort();
    requests = new AbortController();
    const run: Run = {
      isCurrent: () => runs.isCurrent(number),
      options: { signal: requests.signal },
    };
    const ending = await endingOf(run).catch((): StartupState => ({
      status: STARTUP_STATES.NETWORK_ERROR,
      detail: null,
    }));
    if (!ending || !run.isCurrent()) return;
    onEnd(ending);
    if (PASSING_STATES.has(ending.status)) retry.later();
  }

  async function endingOf(run: Run): Promise<Ending> {
    for (const step of latest(run)) {
      const ending = await step(run);
      if (ending || !run.isCurrent()) return ending;
    }
    return null;
  }

  return {
    /** A later run makes an earlier one stop silently at its next step. */
    begin(makeSteps: MakeSteps): Promise<void> {
      latest = makeSteps;
      retry.reset();
      return attempt();
    },

    repeat,

    /** Tries again now, and soon once more if that is too early. */
    repeatAnew(): void {
      retry.reset();
      repeat();
    },

    /** Nothing comes of the run under way any more, though its requests go on. */
    overtake: () => void runs.next(),

    stop(): void {
      retry.stop();
      runs.next();
      requests.abort();
    },
  };
}
