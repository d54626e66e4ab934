import { createStore, type ReadableStore } from '../../core/shapes/store';

export interface DialogButton {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
}

export interface Dialog {
  id: number;
  title: string;
  message?: string;
  buttons: readonly DialogButton[];
  /** Whether back, Escape and a press beside the dialog close it. */
  cancelable: boolean;
  /** Called when they do, in place of the cancel button. */
  onDismiss?: () => void;
}

export interface DialogQueue extends ReadableStore<readonly Dialog[]> {
  /** Returns the function that takes the question away without an answer. */
  show: (dialog: Omit<Dialog, 'id'>) => () => void;
  /** Closes the dialog, then runs the button. A second press of a dialog that is gone does nothing. */
  press: (dialog: Dialog, button: DialogButton) => void;
  /** Back, Escape or a press beside it. */
  dismiss: (dialog: Dialog) => void;
  /**
   * A question goes with the screen that asked it, and all screens go when this ends; a notice stays
   * until it was read.
   */
  followScreens: (screens: OpenScreens) => () => void;
}

/** The screen in front, and those that it covers. */
export interface OpenScreens {
  /** The key of the screen in front. */
  current: () => string | undefined;
  isOpen: (key: string) => boolean;
  subscribe: (listener: () => void) => () => void;
}

/** The questions that wait for an answer; the first one shows. */
export function createDialogQueue(): DialogQueue {
  const { publish, ...store } = createStore<readonly Dialog[]>([]);
  let lastId = 0;

  function close(dialog: Dialog): boolean {
    const waiting = store.getSnapshot();
    if (!waiting.includes(dialog)) return false;
    publish(waiting.filter((other) => other !== dialog));
    return true;
  }

  return {
    ...store,
    show(content) {
      lastId += 1;
      const dialog = { ...content, id: lastId };
      publish([...store.getSnapshot(), dialog]);
      return () => void close(dialog);
    },
    press(dialog, button) {
      if (close(dialog)) button.onPress?.();
    },
    dismiss(dialog) {
      const { buttons, onDismiss } = dialog;
      const only = buttons.length === 1 ? buttons[0] : undefined;
      const cancel = buttons.find((button) => button.style === 'cancel') ?? only;
      // Whoever asked gets an answer, so a dialog without a way to say no stays open.
      if (!dialog.cancelable || !(onDismiss || cancel) || !close(dialog)) return;
      if (onDismiss) onDismiss();
      else cancel?.onPress?.();
    },
    followScreens({ current, isOpen, subscribe }) {
      const askedBy = new WeakMap<Dialog, string | undefined>();
      const closeUnless = (isThere: (screen: string) => boolean) =>
        store
          .getSnapshot()
          .filter((dialog) => {
            const screen = askedBy.get(dialog);
            return dialog.buttons.length > 1 && screen !== undefined && !isThere(screen);
          })
          .forEach(close);
      const stops = [
        store.subscribe((waiting) =>
          waiting
            .filter((dialog) => !askedBy.has(dialog))
            .forEach((dialog) => askedBy.set(dialog, current())),
        ),
        subscribe(() => closeUnless(isOpen)),
      ];
      return () => {
        stops.forEach((stop) => stop());
        closeUnless(() => false);
      };
    },
  };
}

export const dialogQueue = createDialogQueue();
