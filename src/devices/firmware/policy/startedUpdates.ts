import { isPlainRecord } from '../../../core/model/records';
import type { ResourceId } from '../../../core/model/types';
import { isRecent } from '../../../core/shapes/isRecent';
import { createQueue } from '../../../core/shapes/queue';
import type { JsonStore } from '../../../core/storage/storage';
import { type FirmwareRelease, isRelease } from './release';

const KEY = 'firmware_updates_started';
/** Milliseconds after which an update is over, or has failed. */
const LONGEST = 180_000;

const NO_STORAGE = { get: async () => null, set: async () => undefined };

/** What has to be known of an update to tell later how it ended. */
export interface StartedUpdate {
  /** When it was started, in milliseconds of the wall clock. */
  began: number;
  /** The release that it leads to, where that is known. */
  target: FirmwareRelease | null;
  /** The device could not be used without it. */
  wasRequired: boolean;
}

function readUpdate(stored: unknown): StartedUpdate | null {
  if (!isPlainRecord(stored)) return null;
  const { began, target, wasRequired } = stored;
  if (typeof began !== 'number' || !isRecent(began, LONGEST)) return null;
  return { began, target: isRelease(target) ? target : null, wasRequired: wasRequired === true };
}

/**
 * The updates under way. They outlive the app: a device that is being updated must not be offered another
 * update after a restart.
 */
export function createStartedUpdates(storage: Pick<JsonStore, 'get' | 'set'> = NO_STORAGE) {
  const queue = createQueue();

  async function read(): Promise<Map<string, StartedUpdate>> {
    const stored = await storage.get(KEY);
    const updates = new Map<string, StartedUpdate>();
    for (const [pk, entry] of Object.entries(isPlainRecord(stored) ? stored : {})) {
      const update = readUpdate(entry);
      if (update) updates.set(pk, update);
    }
    return updates;
  }

  /** Without storage an update is only forgotten sooner. */
  const change = (edit: (updates: Map<string, StartedUpdate>) => void) =>
    queue
      .run(async () => {
        const updates = await read();
        edit(updates);
        await storage.set(KEY, Object.fromEntries(updates));
      })
      .catch(() => undefined);

  return {
    note: (pk: ResourceId, update: Omit<StartedUpdate, 'began'>) =>
      change((updates) => updates.set(String(pk), { began: Date.now(), ...update })),
    forget: (pk: unknown) => change((updates) => updates.delete(String(pk))),
    read: () => queue.run(read).catch(() => new Map<string, StartedUpdate>()),
  };
}

export type StartedUpdates = ReturnType<typeof createStartedUpdates>;
