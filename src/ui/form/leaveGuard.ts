/** When it is set, one leave of the screen passes the guard, and that leave clears it. */
export interface NavigationPermit {
  current: boolean;
}

export function permitNextLeave(permit: NavigationPermit): void {
  permit.current = true;
}

export interface UnsavedState {
  dirty: boolean;
  submitting: boolean;
}

/** Takes the flags as they come from outside: only a real `true` counts. */
export function shouldBlockNavigation({
  dirty,
  submitting,
  permitted,
}: {
  dirty: unknown;
  submitting: unknown;
  permitted: unknown;
}): boolean {
  return permitted !== true && (dirty === true || submitting === true);
}

export interface Leave {
  prevent: () => void;
  repeat: () => void;
}

export interface LeaveDialogs {
  /** What it returns takes the notice away. */
  showSaveInProgress: () => () => void;
  askToDiscard: (answers: { keepEditing: () => void; discard: () => void }) => void;
}

export interface LeaveGuard {
  /** Call when no submission is under way any more. */
  submissionEnded: () => void;
  leaving: (state: UnsavedState, permit: NavigationPermit, leave: Leave) => void;
}

/** Decides what happens when someone leaves a screen that holds unsaved input. */
export function createLeaveGuard(dialogs: LeaveDialogs): LeaveGuard {
  let closeNotice: (() => void) | null = null;
  let asking = false;

  function ask(permit: NavigationPermit, leave: Leave) {
    if (asking) return;
    asking = true;
    dialogs.askToDiscard({
      keepEditing: () => {
        asking = false;
      },
      discard: () => {
        asking = false;
        permitNextLeave(permit);
        leave.repeat();
      },
    });
  }

  return {
    submissionEnded: () => {
      closeNotice?.();
      closeNotice = null;
    },
    leaving(state, permit, leave) {
      if (permit.current) {
        permit.current = false;
        return;
      }
      if (!shouldBlockNavigation({ ...state, permitted: false })) return;
      leave.prevent();
      if (!state.submitting) {
        ask(permit, leave);
      } else {
        closeNotice ??= dialogs.showSaveInProgress();
      }
    },
  };
}
