import { createSingleFlight } from '../../core/shapes/queue';
import { createStore, type ReadableStore } from '../../core/shapes/store';

/** What a request for a new code came to; the result of an API call fits. */
export type ResendResult =
  { ok: true } | { ok: false; cancelled?: boolean; data?: unknown; problem?: string | null };

export type ResendCode = () => Promise<ResendResult>;

export interface ResendState {
  /** Seconds until another code may be asked for. */
  remaining: number;
  sending: boolean;
  failure: { data?: unknown } | null;
}

export interface ResendCountdown {
  state: ReadableStore<ResendState>;
  /** Counts from the moment at which the last code was sent. */
  start: (sentAt: number) => void;
  stop: () => void;
  /** Counts down again once a new code was sent. A call while one is under way joins it. */
  resend: (send: ResendCode) => Promise<void>;
}

/** Goes by the clock: while people look for the code elsewhere, or the phone sleeps, no timer runs. */
export function createResendCountdown(seconds: number, firstSentAt: number): ResendCountdown {
  let sentAt = firstSentAt;
  const state = createStore<ResendState>({
    remaining: readRemaining(),
    sending: false,
    failure: null,
  });
  const flight = createSingleFlight<void>();
  let timer: ReturnType<typeof setInterval> | undefined;
  const update = (patch: Partial<ResendState>) =>
    state.publish({ ...state.getSnapshot(), ...patch });

  function readRemaining(): number {
    const now = Date.now();
    // Somebody has put the clock back.
    sentAt = Math.min(sentAt, now);
    return Math.max(0, Math.ceil(seconds - (now - sentAt) / 1000));
  }

  function stop() {
    clearInterval(timer);
    timer = undefined;
  }

  function tick() {
    const remaining = readRemaining();
    if (remaining === 0) stop();
    update({ remaining });
  }

  function start(moment: number) {
    stop();
    sentAt = moment;
    update({ failure: null });
    timer = setInterval(tick, 1000);
    tick();
  }

  async function ask(send: ResendCode) {
    update({ sending: true, failure: null });
    const result = await send().catch((): ResendResult => ({ ok: false }));
    update({ sending: false });
    if (result.ok) start(Date.now());
    else if (!result.cancelled) update({ failure: { data: result.data } });
  }

  return {
    state,
    start,
    stop,
    async resend(send) {
      if (state.getSnapshot().remaining > 0) return;
      await flight.run(() => ask(send));
    },
  };
}

/** 300 is "5:00". */
export function countdownText(seconds: number): string {
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}
