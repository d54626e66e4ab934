import type { OutgoingMessage, ResourceId } from '../../core/model/types';
import { createStore, type Unsubscribe } from '../../core/shapes/store';
import type { SendOptions, UserWebSocketSendResult } from '../../core/socket/sending';
import {
  classifyDeviceSendResult,
  type DeviceCommandStatus,
} from '../../devices/commands/deviceCommandLifecycle';

/** Milliseconds for which the button rests: nobody answers whether the scene ran. */
const SENT_MS = 1200;

type Send = (message: OutgoingMessage, options: SendOptions) => Promise<UserWebSocketSendResult>;

const NOT_SENT = { type: 'Unavailable', ok: false, reason: 'send-failed' } as const;

/** Runs a scene by hand. The snapshot tells what became of the last press; null once that is over. */
export function createSceneRun(pk: ResourceId, send: Send) {
  const store = createStore<DeviceCommandStatus | null>(null);
  let shown = new AbortController();
  let rest: ReturnType<typeof setTimeout> | undefined;

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    async launchScene(this: void): Promise<void> {
      const last = store.getSnapshot();
      if (last === 'requested' || last === 'sent') return;
      store.publish('requested');
      const { signal } = shown;
      const result = await send({ command: 'launch_scene', pk }, { signal }).catch(() => NOT_SENT);
      if (signal.aborted) return;
      const { status } = classifyDeviceSendResult(result);
      // A wall panel refuses without a word.
      store.publish(result.type === 'PolicyDenied' ? null : status);
      if (status === 'sent') rest = setTimeout(() => store.publish(null), SENT_MS);
    },

    /** Called while the card is shown. Returns the function that ends it. */
    attach(): Unsubscribe {
      shown = new AbortController();
      return () => {
        shown.abort();
        clearTimeout(rest);
        store.publish(null);
      };
    },
  };
}
