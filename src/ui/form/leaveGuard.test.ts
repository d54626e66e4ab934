import { describe, expect, it, vi } from 'vitest';
import { createLeaveGuard, shouldBlockNavigation, type LeaveDialogs } from './leaveGuard';

describe('leaving a screen with unsaved input', () => {
  const dirty = { dirty: true, submitting: false };
  const saving = { dirty: true, submitting: true };

  function openScreen() {
    const closeNotice = vi.fn();
    const dialogs = {
      showSaveInProgress: vi.fn(() => closeNotice),
      askToDiscard: vi.fn<LeaveDialogs['askToDiscard']>(),
    };
    const leave = { prevent: vi.fn(), repeat: vi.fn() };
    const permit = { current: false };
    const guard = createLeaveGuard(dialogs);
    const go = (state: typeof dirty) => guard.leaving(state, permit, leave);
    return { dialogs, closeNotice, leave, permit, guard, go };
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
    const { dialogs, closeNotice, leave, guard, go } = openScreen();
    go(saving);
    go(saving);
    expect(dialogs.showSaveInProgress).toHaveBeenCalledTimes(1);
    expect(closeNotice).not.toHaveBeenCalled();
    guard.submissionEnded();
    expect(closeNotice).toHaveBeenCalledTimes(1);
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
