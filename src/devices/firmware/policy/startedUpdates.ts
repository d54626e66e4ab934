import { isPlainRecord } from '../../../core/model/records';
import type { ResourceId } from '../../../core/model/types';
import { createQueue } from '../../../core/shapes/queue';
import type { JsonStore } from '../../../core/storage/storage';

const KEY = 'firmware_updates_started';
/** Milliseconds after which an update is over, or has failed. */
const LONGEST = 180_000;

const NO_STORAGE = { get: async () => null, set: async () => undefined };

/**
 * When updates were started, in milliseconds of the wall clock. It outlives the app: a device that is
 * being updated must not be offered another update after a restart.
 */
export function createStartedUpdates(storage: Pick<JsonStore, 'get' | 'set'> = NO_STORAGE) {
  const queue = createQueue();

  async function read(): Promise<Record<string, number>> {
    const stored = await storage.get(KEY);
    const entries = Object.entries(isPlainRecord(stored) ? stored : {});
    const now = Date.now();
    return Object.fromEntries(
      entries.filter(
        (entry): entry is [string, number] =>
          // A clock that was set back would keep an entry for ever.
          typeof entry[1] === 'number' && entry[1] <= now && now - entry[1] < LONGEST,
      ),
    );
  }

  /** Without storage an update is only forgotten sooner. */
  const change = (edit: (started: Record<string, number>) => void) =>
    queue
      .run(async () => {
        const started = await read();
        edit(started);
        await storage.set(KEY, started);
      })
      .catch(() => undefined);

  return {
    note: (pk: ResourceId) => change((started) => (started[String(pk)] = Date.now())),
    forget: (pk: unknown) => change((started) => delete started[String(pk)]),
    /** How long each of them has been running. */
    async ages(): Promise<ReadonlyMap<string, number>> {
      const started = await queue.run(read).catch(() => ({}));
      const now = Date.now();
      return new Map(Object.entries(started).map(([pk, began]) => [pk, now - began]));
    },
  };
}

export type StartedUpdates = ReturnType<typeof createStartedUpdates>;
