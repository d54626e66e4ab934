import { useCallback, useRef, useSyncExternalStore } from 'react';
import type { DeviceAccess } from '../model/access';
import { looksSame } from '../model/looksSame';
import type { Family, Registration, ResourceId } from '../model/types';
import { keepSame } from '../shapes/keepSame';
import { liveHome } from './liveHome';

/**
 * A part of the home on the screen, or anything made of it. It redraws only when what `select` returns
 * holds something else than before.
 */
export function useSelectedFamily<T>(select: (family: Family | null) => T): T {
  const last = useRef<T | undefined>(undefined);
  const read = () => {
    const next = keepSame(last.current, select(liveHome.getSnapshot().family));
    last.current = next;
    return next;
  };
  return useSyncExternalStore(liveHome.subscribe, read, read);
}

function useDeviceNews<T>(pk: ResourceId, read: () => T): T {
  const subscribe = useCallback((listener: () => void) => liveHome.follow(pk, listener), [pk]);
  return useSyncExternalStore(subscribe, read, read);
}

/**
 * A device of the home on the screen; null when the home has it no more. The versions of its channels
 * may be older than the live home's: news of nothing else draws nothing.
 */
export function useDevice(pk: ResourceId): Registration | null {
  const last = useRef<Registration | null>(null);
  return useDeviceNews(pk, () => {
    const next = liveHome.device(pk);
    if (!looksSame(last.current, next)) last.current = next;
    return last.current;
  });
}

/** What the user may do with a device. It stands while the home is read again: only sending waits. */
export function useDeviceAccess(pk: ResourceId): DeviceAccess {
  return useDeviceNews(pk, () => liveHome.access(pk));
}

/** Whether the home on the screen is confirmed: false while it is read. */
export function useHomeConfirmed(): boolean {
  const read = () => liveHome.getSnapshot().isConfirmed;
  return useSyncExternalStore(liveHome.subscribe, read, read);
}

/** When the home on the screen was as it is shown; null once the service has told of it in this run. */
export function useHomeAsOf(): number | null {
  const read = () => liveHome.getSnapshot().asOf;
  return useSyncExternalStore(liveHome.subscribe, read, read);
}
