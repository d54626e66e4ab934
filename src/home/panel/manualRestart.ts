import { createStore } from '../../core/shapes/store';

interface RestartPorts {
  /** Whether the person who is asked agrees. */
  confirm: () => Promise<boolean>;
  /** Throws when it may not or cannot. */
  restart: () => Promise<void>;
  onFailure: () => void;
}

/** One restart at a time, and none once the button has gone. */
export function createManualRestart() {
  const busy = createStore(false);
  let isOpen = true;

  return {
    getSnapshot: busy.getSnapshot,
    subscribe: busy.subscribe,

    async run({ confirm, restart, onFailure }: RestartPorts): Promise<void> {
      if (busy.getSnapshot()) return;
      busy.publish(true);
      try {
        if ((await confirm()) && isOpen) await restart();
      } catch {
        if (isOpen) onFailure();
      } finally {
        busy.publish(false);
      }
    },

    open(): () => void {
      isOpen = true;
      return () => {
        isOpen = false;
      };
    },
  };
}
