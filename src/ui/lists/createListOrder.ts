import { type Move, moveListItem } from '../../core/api/reorder';
import type { ApiResponse } from '../../core/api/response';
import { sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { createGeneration } from '../../core/shapes/generation';
import { createStore } from '../../core/shapes/store';
import { runOrderMutation } from './listOrder';

export interface ListOrder {
  /** Ids, in the order in which they are shown. */
  items: readonly ResourceId[];
  reorderBusy: boolean;
  /** The last change was refused. */
  reorderFailed: boolean;
}

export interface ListOrderPorts {
  save: (move: Move) => Promise<ApiResponse>;
  /** Reads everything that shows the order anew, once it is saved. */
  readBack: () => Promise<unknown>;
  reload: () => Promise<{ ok: boolean }>;
  /** The list, which would show the refusal, has been left. */
  onUnseenFailure: () => void;
}

/** Rooms or devices as the screen shows them: in the order that the home lists, or that a person just gave. */
export function createListOrder(items: readonly ResourceId[], ports: ListOrderPorts) {
  const store = createStore<ListOrder>({ items, reorderBusy: false, reorderFailed: false });
  const saves = createGeneration();
  const change = (fields: Partial<ListOrder>) =>
    store.publish({ ...store.getSnapshot(), ...fields });
  /** What the home listed during a save, since the service has answered. */
  let listedMeanwhile: readonly ResourceId[] | null = null;

  /** Positions are those on the screen, from 0. One change is saved at a time. */
  async function move(from: number, to: number): Promise<void> {
    const { items: shown, reorderBusy } = store.getSnapshot();
    if (reorderBusy || from === to || !(from in shown && to in shown)) return;
    const save = saves.next();
    const moved = moveListItem(shown, from, to);
    const [item, ...before] = moved.slice(to);
    if (item === undefined) return;
    change({ reorderBusy: true, reorderFailed: false });
    await runOrderMutation({
      snapshot: shown,
      optimistic: moved,
      apply: (order) => change({ items: order }),
      async request() {
        const response = await ports.save({ item, before });
        listedMeanwhile = null;
        return response;
      },
      refresh: ports.readBack,
      recover: ports.reload,
      onFailure() {
        if (saves.isCurrent(save)) change({ reorderFailed: true });
        else ports.onUnseenFailure();
      },
      isCurrent: () => saves.isCurrent(save),
    });
    if (!saves.isCurrent(save)) return;
    change({ reorderBusy: false, items: listedMeanwhile ?? store.getSnapshot().items });
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    move,

    /** Moves an item by so many places, from wherever it stands by now. */
    step(item: ResourceId, places: number): Promise<void> {
      const from = store.getSnapshot().items.findIndex((pk) => sameID(pk, item));
      return move(from, from + places);
    },

    take(listed: readonly ResourceId[]): void {
      if (store.getSnapshot().reorderBusy) listedMeanwhile = listed;
      else if (listed !== store.getSnapshot().items) change({ items: listed });
    },

    /** Reads the true order after a refusal. */
    async retry(this: void): Promise<void> {
      if ((await ports.reload()).ok) change({ reorderFailed: false });
    },

    /** A save under way changes nothing more. */
    close(): void {
      saves.next();
    },
  };
}
