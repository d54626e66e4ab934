import { createStore } from '../../../../core/shapes/store';
import type { ModbusDatapoint } from '../model/datapoint';
import { modbusGatewayIdentityKey } from '../model/points';

interface Draft {
  /** The datapoint's revision when the text was typed: a draft for another configuration is void. */
  readonly revision: number | null;
  readonly text: string;
  readonly isSent: boolean;
}

export type GatewayDrafts = Readonly<Record<string, Draft>>;

/**
 * What was typed and is not written yet, by the identity key of the datapoint. It outlives the dialog,
 * and a command that failed; it gives way to the value that the gateway has verified.
 */
export function createGatewayDrafts() {
  const store = createStore<GatewayDrafts>({});
  const set = (key: string, draft: Draft) =>
    store.publish({ ...store.getSnapshot(), [key]: draft });
  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    edit(point: ModbusDatapoint, text: string): void {
      set(modbusGatewayIdentityKey(point), { revision: point.revision, text, isSent: false });
    },

    /** The draft goes to the gateway as it is now. */
    send(key: string): void {
      const draft = store.getSnapshot()[key];
      if (draft) set(key, { ...draft, isSent: true });
    },

    /** The gateway has what was sent. What was typed since is a draft of its own. */
    settle(key: string): void {
      const { [key]: draft, ...rest } = store.getSnapshot();
      if (draft?.isSent) store.publish(rest);
    },
  };
}
