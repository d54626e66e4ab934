import { registerNoticePresenter } from '../../core/notices';
import { createStore, type ReadableStore } from '../../core/shapes/store';
import { showUntilRead } from './showUntilRead';

export interface MessageOptions {
  message: string;
  /** "success", "warning", "danger" or "info"; the service may send words of its own. */
  type: string;
  description?: string;
  /** Milliseconds. A text that takes longer to read stays longer. */
  duration?: number;
  /** Nobody asked for it: the answer to a press goes first. */
  canWait?: boolean;
}

export interface FlashMessage extends Required<MessageOptions> {
  id: number;
}

const DEFAULT_DURATION = 1800;

/** More than these nobody would read to the end. */
const MOST = 10;

interface Flash extends ReadableStore<readonly FlashMessage[]> {
  show: (options: MessageOptions) => void;
  dismiss: (id: number) => void;
  clear: () => void;
  /** While nobody can see the app, the time of the messages stands still. */
  setWatched: (watched: boolean) => void;
}

/** Holds the message that shows, and those that wait: the time of one begins when the one before has gone. */
export function createFlash(): Flash {
  const { publish, ...store } = createStore<readonly FlashMessage[]>([]);
  let lastId = 0;
  let watched = true;
  let timed: FlashMessage | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function keepTime() {
    const first = watched ? store.getSnapshot()[0] : undefined;
    if (first === timed) return;
    timed = first;
    clearTimeout(timer);
    if (first) timer = setTimeout(() => dismiss(first.id), first.duration);
  }

  function change(messages: readonly FlashMessage[]) {
    publish(messages);
    keepTime();
  }

  function dismiss(id: number) {
    change(store.getSnapshot().filter((message) => message.id !== id));
  }

  return {
    ...store,
    dismiss,
    clear: () => change([]),
    setWatched(next) {
      watched = next;
      keepTime();
    },
    show({ message, type, description = '', duration = DEFAULT_DURATION, canWait = false }) {
      lastId += 1;
      const time = Math.max(duration, readingTime(`${message} ${description}`));
      const next = { id: lastId, message, type, description, duration: time, canWait };
      // A message that is said again takes the place of the earlier one.
      const others = store.getSnapshot().filter((other) => !saysTheSame(other, next));
      // Of too many, the oldest that was not seen yet gives way.
      const kept = others.length < MOST ? others : others.toSpliced(1, 1);
      const patient = canWait ? -1 : kept.findIndex((other) => other.canWait);
      change(kept.toSpliced(patient < 0 ? kept.length : patient, 0, next));
    },
  };
}

/** Milliseconds to notice a text and to read it without haste. */
const readingTime = (text: string) => 1000 + 300 * text.trim().split(/\s+/).length;

const saysTheSame = (one: FlashMessage, other: FlashMessage) =>
  one.message === other.message && one.description === other.description;

export const flash = createFlash();

/** Dialogs cover the screen, so each has a host for messages of its own. Only the uppermost one shows. */
export const hosts = createStore<readonly string[]>([]);

/** Somebody who looks at the app does not see the screen itself. */
export const hasDialogs = () => hosts.getSnapshot().length > 1;

export const showAppMessage = flash.show;

export function useMessage() {
  return { showAppMessage };
}

/** The service's own words for what it did, when it sent any. */
export function responseMessage(data: unknown, fallback: string): string {
  const message = data instanceof Object && 'message' in data ? data.message : null;
  return typeof message === 'string' && message.trim() ? message : fallback;
}

// What the service sends over the socket shows like any other message.
registerNoticePresenter(({ onRead, ...notice }) =>
  onRead ? showUntilRead(notice.message, notice.description, onRead) : showAppMessage(notice),
);
