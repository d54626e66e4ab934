import { registerNoticePresenter } from '../../core/notices';
import { createStore, type ReadableStore } from '../../core/shapes/store';

export interface MessageOptions {
  message: string;
  /** "success", "warning", "danger" or "info"; the service may send words of its own. */
  type: string;
  description?: string;
  /** Milliseconds. */
  duration?: number;
}

export interface FlashMessage extends Required<MessageOptions> {
  id: number;
}

export const DEFAULT_DURATION = 1800;

interface Flash extends ReadableStore<FlashMessage | null> {
  show: (options: MessageOptions) => void;
}

/** Holds the one message that shows now. A new one takes the place of the old. */
export function createFlash(): Flash {
  const { publish, ...store } = createStore<FlashMessage | null>(null);
  let lastId = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  return {
    ...store,
    show({ message, type, description = '', duration = DEFAULT_DURATION }) {
      clearTimeout(timer);
      lastId += 1;
      publish({ id: lastId, message, type, description, duration });
      timer = setTimeout(() => publish(null), duration);
    },
  };
}

export const flash = createFlash();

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
registerNoticePresenter(showAppMessage);
