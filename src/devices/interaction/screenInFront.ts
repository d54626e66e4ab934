import { sessionStore } from '../../core/session/sessionStore';
import type { ReadableStore, Unsubscribe } from '../../core/shapes/store';
import { isAppActive, subscribe as subscribeAppState } from '../../platform/appState';

type Notify = () => void;

/** Many listeners of one source, which is listened to only while somebody wants to know. */
function share(listen: (notify: Notify) => Unsubscribe): (listener: Notify) => Unsubscribe {
  const listeners = new Set<{ notify: Notify }>();
  let stop: Unsubscribe | null = null;
  return (notify) => {
    const listener = { notify };
    listeners.add(listener);
    stop ??= listen(() => [...listeners].forEach((entry) => entry.notify()));
    return () => {
      if (!listeners.delete(listener) || listeners.size > 0) return;
      stop?.();
      stop = null;
    };
  };
}

let foreground = isAppActive();

/** Whether the app lies open before the person. Kept current only while somebody follows it. */
export const interactionForeground = (): boolean => foreground;

export const subscribeInteractionForeground = share((notify) => {
  const update = () => {
    const next = isAppActive();
    if (next === foreground) return;
    foreground = next;
    notify();
  };
  const stop = subscribeAppState(update);
  update();
  return stop;
});

/** What is needed of a screen's navigation object. */
export interface FocusableScreen {
  isFocused: () => boolean;
  addListener: (event: 'focus' | 'blur', listener: Notify) => Unsubscribe;
}

export type ScreenInFront = Pick<ReadableStore<boolean>, 'getSnapshot'> & {
  subscribe: (listener: Notify) => Unsubscribe;
};

const followed = new WeakMap<FocusableScreen, ScreenInFront>();

/**
 * True while the screen is in front, the app in the foreground and the session the same: only then
 * its devices are followed and commanded. One for a screen, however many cards it holds.
 */
export function screenInFront(screen: FocusableScreen): ScreenInFront {
  const known = followed.get(screen);
  if (known) return known;
  const { generation } = sessionStore.getSnapshot();
  const inFront: ScreenInFront = {
    getSnapshot: () => foreground && sessionStore.isCurrent(generation) && screen.isFocused(),
    subscribe: share((notify) => {
      const stops = [
        screen.addListener('focus', notify),
        screen.addListener('blur', notify),
        subscribeInteractionForeground(notify),
        sessionStore.subscribe(notify),
      ];
      return () => stops.forEach((stop) => stop());
    }),
  };
  followed.set(screen, inFront);
  return inFront;
}
