import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { countdownText, createResendCountdown, type ResendResult } from './resendCountdown';

describe('asking for another code', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  function waitOver() {
    const countdown = createResendCountdown(300, Date.now());
    countdown.start(Date.now());
    vi.advanceTimersByTime(299_000);
    expect(countdown.state.getSnapshot().remaining).toBe(1);
    vi.advanceTimersByTime(1000);
    return countdown;
  }

  it('is possible after five minutes, and then again after another five', async () => {
    const countdown = waitOver();
    const send = vi.fn(() => Promise.resolve<ResendResult>({ ok: true }));
    await countdown.resend(send);
    await countdown.resend(send);
    expect(send).toHaveBeenCalledTimes(1);
    expect(countdown.state.getSnapshot()).toMatchObject({ remaining: 300, failure: null });
    countdown.stop();
    expect(vi.getTimerCount()).toBe(0);
  });

  it('counts from the sending, also while the phone sleeps and when its clock is put back', () => {
    const sentAt = Date.now();
    vi.advanceTimersByTime(60_000);
    const countdown = createResendCountdown(300, sentAt);
    const remaining = () => countdown.state.getSnapshot().remaining;
    expect(remaining()).toBe(240);
    countdown.start(sentAt);
    // No timer runs meanwhile.
    vi.setSystemTime(sentAt + 600_000);
    vi.advanceTimersByTime(1000);
    expect(remaining()).toBe(0);

    countdown.start(Date.now());
    vi.setSystemTime(sentAt - 3_600_000);
    vi.advanceTimersByTime(300_000);
    expect(remaining()).toBeLessThanOrEqual(1);
  });

  it.each<[string, () => Promise<ResendResult>]>([
    ['refused', () => Promise.resolve({ ok: false, data: { error: 'later' } })],
    ['broken', () => Promise.reject(new Error('offline'))],
  ])('shows a %s request and can be tried again at once', async (_, send) => {
    const countdown = waitOver();
    await countdown.resend(send);
    expect(countdown.state.getSnapshot()).toMatchObject({ remaining: 0, sending: false });
    expect(countdown.state.getSnapshot().failure).not.toBeNull();
    await countdown.resend(() => Promise.resolve({ ok: true }));
    expect(countdown.state.getSnapshot()).toMatchObject({ remaining: 300, failure: null });
  });

  it('joins a second press to the request under way', async () => {
    const countdown = waitOver();
    let answer: (result: ResendResult) => void = () => undefined;
    const send = vi.fn(() => new Promise<ResendResult>((resolve) => (answer = resolve)));
    const presses = [countdown.resend(send), countdown.resend(send)];
    answer({ ok: true });
    await Promise.all(presses);
    expect(send).toHaveBeenCalledTimes(1);
  });

  it.each([
    [300, '5:00'],
    [61, '1:01'],
    [9, '0:09'],
  ])('writes %i seconds as %s', (seconds, text) => expect(countdownText(seconds)).toBe(text));
});
