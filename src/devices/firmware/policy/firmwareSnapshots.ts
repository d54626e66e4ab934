import { idText } from '../../../core/model/records';
import type { Unsubscribe } from '../../../core/shapes/store';
import type { FirmwareMetadata, FirmwareRelease } from './release';

export type UpdateStatus =
  | 'idle'
  /** Asked for; the device has not said anything yet. */
  | 'waiting'
  | 'progress'
  /** The device may still be updating: only evidence ends this. */
  | 'uncertain'
  /** The request did not leave. */
  | 'failed'
  /** The device needs no update any more. */
  | 'cleared'
  /** The wanted release is installed. */
  | 'confirmed';

export interface FirmwareUpdateState {
  readonly status: UpdateStatus;
  /** What the device said last. */
  readonly report: string | null;
  readonly metadata: FirmwareMetadata | null;
  readonly metadataStatus: 'idle' | 'loading' | 'ready' | 'error' | 'permission';
  /** The release that the update was to bring, where it was known. */
  readonly target: FirmwareRelease | null;
  readonly operation?: number | null;
  /** The user lost the right to use the device meanwhile: its reports count no more. */
  readonly invalidated?: boolean;
  readonly requiredAtStart?: boolean;
}

export interface FirmwareSnapshot {
  /** What the device's record says; null when it says nothing. */
  readonly known: boolean | null;
  /** No command may go to the device. */
  readonly required: boolean;
  readonly checking: boolean;
  readonly error: 'unavailable' | 'permission' | null;
  readonly update: FirmwareUpdateState;
}

export const INITIAL_FIRMWARE_SNAPSHOT: FirmwareSnapshot = Object.freeze({
  known: null,
  required: false,
  checking: false,
  error: null,
  update: Object.freeze({
    status: 'idle',
    report: null,
    metadata: null,
    metadataStatus: 'idle',
    target: null,
  }),
});

type Listener = () => void;

/** One snapshot and one set of listeners a device: news of one device reach nobody else. */
export function createFirmwareSnapshots() {
  const held = new Map<string | null, FirmwareSnapshot>();
  const listeners = new Map<string | null, Set<{ notify: Listener }>>();

  const get = (pk: unknown) => held.get(idText(pk)) ?? INITIAL_FIRMWARE_SNAPSHOT;

  function notify(key: string | null): void {
    [...(listeners.get(key) ?? [])].forEach((listener) => listener.notify());
  }

  function change(pk: unknown, fields: Partial<Omit<FirmwareSnapshot, 'required'>>): void {
    const next = { ...get(pk), ...fields };
    const key = idText(pk);
    held.set(key, { ...next, required: next.known === true });
    notify(key);
  }

  function subscribe(pk: unknown, listener: Listener): Unsubscribe {
    const key = idText(pk);
    const entry = { notify: listener };
    const group = listeners.get(key) ?? new Set();
    listeners.set(key, group.add(entry));
    return () => {
      group.delete(entry);
      if (group.size === 0 && listeners.get(key) === group) listeners.delete(key);
    };
  }

  return {
    get,
    change,
    subscribe,
    changeUpdate(pk: unknown, fields: Partial<FirmwareUpdateState>): void {
      change(pk, { update: { ...get(pk).update, ...fields } });
    },
    keys: () => [...held.keys()],
    /** Everybody hears of it: also who held the initial snapshot may read another one now. */
    clear(): void {
      held.clear();
      [...listeners.keys()].forEach(notify);
    },
  };
}

export type FirmwareSnapshots = ReturnType<typeof createFirmwareSnapshots>;
