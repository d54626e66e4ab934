import { standardSchemaResolver } from '@hookform/resolvers/standard-schema';
import { createFormControl, type FieldValues } from 'react-hook-form';
import * as v from 'valibot';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { codeDigits } from './codeInput';
import { num0Drop, numToEN } from './digitInput';
import { createFormSubmission, type SubmitHandler } from './formSubmission';
import { createLeaveGuard, shouldBlockNavigation, type LeaveDialogs } from './leaveGuard';
import { countdownText, createResendCountdown, type ResendResult } from './resendCountdown';
import { createSubmissionGate } from './submissionGate';

describe('submission gate', () => {
  it('starts in a later turn and joins whoever comes meanwhile', async () => {
    const gate = createSubmissionGate<string>();
    const task = vi.fn(() => 'saved');
    const first = gate.run(task);
    expect(gate.run(() => 'dropped')).toBe(first);
    await Promise.resolve();
    expect(task).not.toHaveBeenCalled();
    expect(gate.isActive()).toBe(true);
    await expect(first.then((result) => [result, gate.isActive()])).resolves.toEqual([
      'saved',
      false,
    ]);
  });

  it('is free again after a task that throws at once', async () => {
    const gate = createSubmissionGate<string>();
    const failing = gate.run(() => {
      throw new Error('offline');
    });
    await expect(failing).rejects.toThrow('offline');
    await expect(gate.run(() => 'saved')).resolves.toBe('saved');
  });
});

describe('form submission', () => {
  const schema = v.object({ name: v.pipe(v.string(), v.nonEmpty('empty')) });

  function openForm(name: string) {
    const form = createFormControl<FieldValues>({
      defaultValues: { name, icon: 'sofa' },
      mode: 'all',
      resolver: standardSchemaResolver(schema, undefined, { raw: true }),
    });
    const permit = { current: false };
    return { form, permit, submission: createFormSubmission(form, permit) };
  }

  it('sends one of two presses, with the fields that have no rule', async () => {
    const { submission } = openForm('Hall');
    const onSubmit = vi.fn<SubmitHandler>();
    await Promise.all([submission.submit(onSubmit), submission.submit(onSubmit)]);
    expect(onSubmit.mock.calls.map(([values]) => values)).toEqual([{ name: 'Hall', icon: 'sofa' }]);
    expect(submission.state.getSnapshot().submitting).toBe(false);
  });

  it('sends nothing while a value is wrong, and lets the errors show', async () => {
    const { submission } = openForm('');
    const onSubmit = vi.fn<SubmitHandler>();
    await submission.submit(onSubmit);
    expect(onSubmit).not.toHaveBeenCalled();
    expect(submission.state.getSnapshot()).toMatchObject({ attempted: true, submitting: false });
  });

  it('says so when the screen’s handler throws, and can be sent again', async () => {
    const { submission } = openForm('Hall');
    const failing = submission.submit(() => Promise.reject(new Error('no id')));
    await expect(failing).rejects.toThrow('no id');
    expect(submission.state.getSnapshot()).toMatchObject({ failed: true, submitting: false });
    await submission.submit(() => undefined);
    expect(submission.state.getSnapshot().failed).toBe(false);
  });

  it('lets the screen be left before the saved form is drawn anew', async () => {
    const { form, permit, submission } = openForm('Hall');
    form.setValue('name', 'Attic');
    await submission.submit((_, { markSubmitSucceeded }) => {
      const permitted: boolean[] = [];
      form.subscribe({
        formState: { isDirty: true },
        callback: () => permitted.push(permit.current),
      });
      markSubmitSucceeded();
      expect(permitted[0]).toBe(true);
    });
    expect(permit.current).toBe(true);
    expect(form.getValues('name')).toBe('Attic');
    expect(form.control._getDirty()).toBe(false);
    expect(submission.state.getSnapshot().attempted).toBe(false);
  });
});

describe('leaving a screen with unsaved input', () => {
  const dirty = { dirty: true, submitting: false };
  const saving = { dirty: true, submitting: true };

  function openScreen() {
    const dialogs = {
      showSaveInProgress: vi.fn(),
      askToDiscard: vi.fn<LeaveDialogs['askToDiscard']>(),
    };
    const leave = { prevent: vi.fn(), repeat: vi.fn() };
    const permit = { current: false };
    const guard = createLeaveGuard(dialogs);
    const go = (state: typeof dirty) => guard.leaving(state, permit, leave);
    return { dialogs, leave, permit, guard, go };
  }

  it('asks once at a time, and repeats the leave when the changes are given up', () => {
    const { dialogs, leave, permit, go } = openScreen();
    go(dirty);
    go(dirty);
    expect(dialogs.askToDiscard).toHaveBeenCalledTimes(1);
    dialogs.askToDiscard.mock.lastCall![0].keepEditing();
    go(dirty);
    expect(dialogs.askToDiscard).toHaveBeenCalledTimes(2);
    expect(leave.repeat).not.toHaveBeenCalled();
    leave.repeat.mockImplementation(() => go(dirty));
    dialogs.askToDiscard.mock.lastCall![0].discard();
    expect(leave.prevent).toHaveBeenCalledTimes(3);
    expect(permit.current).toBe(false);
  });

  it('tells once during each save that it must be waited for', () => {
    const { dialogs, leave, guard, go } = openScreen();
    go(saving);
    go(saving);
    expect(dialogs.showSaveInProgress).toHaveBeenCalledTimes(1);
    guard.submissionEnded();
    go(saving);
    expect(dialogs.showSaveInProgress).toHaveBeenCalledTimes(2);
    expect(leave.prevent).toHaveBeenCalledTimes(3);
  });

  it('holds nobody back without changes, and takes only a real true for one', () => {
    const { leave, go } = openScreen();
    go({ dirty: false, submitting: false });
    expect(leave.prevent).not.toHaveBeenCalled();
    expect(shouldBlockNavigation({ dirty: 1, submitting: 'yes', permitted: false })).toBe(false);
    expect(shouldBlockNavigation({ dirty: true, submitting: true, permitted: true })).toBe(false);
  });
});

describe('typed digits', () => {
  it.each([
    ['۹۱۲', '912'],
    ['٠٥a', '05a'],
  ])('reads %s as %s', (typed, stored) => expect(numToEN(typed)).toBe(stored));

  it.each([
    ['۰۰۹', '9'],
    ['۰۰', ''],
    ['102', '102'],
  ])('drops the leading zeros of %s', (typed, stored) =>
    expect(num0Drop(numToEN(typed))).toBe(stored),
  );

  it.each([
    ['کد: ۱۲۳۴۵۶', '123456'],
    ['12-34', '1234'],
    ['12345678', '123456'],
  ])('takes the code from "%s"', (typed, code) => expect(codeDigits(typed, 6)).toBe(code));
});

describe('asking for another code', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  function waitOver() {
    const countdown = createResendCountdown(300);
    countdown.start();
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
