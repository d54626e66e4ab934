import type { ApiRequestOptions, ApiResponse } from '../../../core/api/response';
import type { FamilySelection } from '../../../core/family/selection';
import { accessForLevel } from '../../../core/model/access';
import { idText } from '../../../core/model/records';
import type { Family, Registration, ResourceId } from '../../../core/model/types';
import type { SessionSnapshot } from '../../../core/session/createSessionController';
import type { Unsubscribe } from '../../../core/shapes/store';
import type { UserWebsocket } from '../../../core/socket/userWebsocket';
import type { FirmwarePolicy } from './createFirmwarePolicy';
import { FIRMWARE_POLICY_OFF, type FirmwareHome, type ListedDevice } from './firmwareScope';

type Read = (pk: ResourceId, options: ApiRequestOptions) => Promise<ApiResponse>;

export interface FirmwareFeedPorts {
  policy: FirmwarePolicy;
  socket: Pick<UserWebsocket, 'send' | 'subscribe' | 'subscribeConnection'>;
  /** Whether the app lies open before the person. */
  foreground: { getSnapshot: () => boolean; subscribe: (listener: () => void) => Unsubscribe };
  session: { getSnapshot: () => Pick<SessionSnapshot, 'generation' | 'status'> };
  /** The selection of this moment, ahead of what is drawn. */
  selection: () => FamilySelection;
  requestDetail: Read;
  requestMetadata: Read;
  refreshHome: FirmwareHome['refreshHome'];
  onAmbiguous: FirmwareHome['onAmbiguous'];
}

/** Keeps the firmware policy told of the selected home, its devices' reports and the connection. */
export function createFirmwareFeed({
  policy,
  socket,
  foreground,
  session,
  selection,
  ...requests
}: FirmwareFeedPorts) {
  const listed = createListing();
  let seenGeneration = selection().generation;
  let followed: { scope: string; stop: Unsubscribe } | null = null;

  function lookup(pk: unknown): ListedDevice | null {
    if (session.getSnapshot().status !== 'authenticated') return null;
    const { selectedFamily, status } = selection();
    const entry = listed(selectedFamily).get(idText(pk));
    if (!entry) return null;
    return {
      ...accessForLevel(entry.level, status === 'ready'),
      registration: entry.registration,
      online: !!entry.registration.device.is_online,
    };
  }

  function follow(registrations: readonly Registration[]): Unsubscribe {
    const owner = policy.capture();
    const whileOwned =
      <Arguments extends unknown[]>(listener: (...values: Arguments) => void) =>
      (...values: Arguments) => {
        if (policy.owns(owner)) listener(...values);
      };
    let isConnected = false;
    let isForeground = foreground.getSnapshot();
    const stops = registrations.flatMap(({ pk }) => [
      socket.subscribe(
        'new_state',
        pk,
        whileOwned(({ registration }) => policy.accept(registration)),
      ),
      socket.subscribe('firmware_update', pk, whileOwned(policy.progress)),
    ]);
    stops.push(
      socket.subscribeConnection(
        whileOwned(({ connected }) => {
          if (connected && !isConnected) void policy.refreshAll();
          if (!connected && isConnected) policy.interrupt();
          isConnected = connected;
        }),
      ),
      foreground.subscribe(
        whileOwned(() => {
          const wasForeground = isForeground;
          isForeground = foreground.getSnapshot();
          policy.setActive(isForeground);
          if (isForeground && !wasForeground) void policy.refreshAll();
        }),
      ),
    );
    return () => stops.forEach((stop) => stop());
  }

  function followAnew(scope: string, registrations: readonly Registration[]): void {
    if (followed?.scope === scope) return;
    followed?.stop();
    followed = { scope, stop: follow(registrations) };
  }

  function stop(): void {
    followed?.stop();
    followed = null;
    policy.configure(FIRMWARE_POLICY_OFF);
  }

  return {
    /** Called whenever the session or the selected home changed. */
    update({ selectedFamily: home, status, generation }: FamilySelection): void {
      if (!home) {
        stop();
        return;
      }
      const registrations = home.zones.flatMap((zone) => zone.registrations);
      const owner = `${session.getSnapshot().generation}:${home.pk}`;
      const isReady = status === 'ready';
      policy.configure({
        ...requests,
        enabled: true,
        owner,
        ready: isReady,
        active: foreground.getSnapshot(),
        registrations,
        lookup,
        admin: home.permission?.edit === true,
        send: (message) => socket.send(message),
      });
      if (isReady) {
        registrations.filter(isNews).forEach((registration) => policy.accept(registration));
        if (generation !== seenGeneration) void policy.refreshAll();
        seenGeneration = generation;
      }
      followAnew(JSON.stringify([owner, registrations.map(({ pk }) => pk)]), registrations);
    },
    stop,
  };

  /** A later listing is older than what was reported meanwhile. */
  function isNews({ pk, device }: Registration): boolean {
    return (
      policy.getSnapshot(pk).known === null || typeof device.needs_firmware_update !== 'boolean'
    );
  }
}

interface Listed {
  registration: Registration;
  level: number | undefined;
}

/** Finds a device of the home without a walk through all its rooms at every report. */
function createListing(): (home: Family | null) => ReadonlyMap<string | null, Listed> {
  let indexed: Family | null = null;
  let entries = new Map<string | null, Listed>();
  return (home) => {
    if (home === indexed) return entries;
    indexed = home;
    entries = new Map();
    for (const { permission, registrations } of home?.zones ?? []) {
      for (const registration of registrations) {
        const key = idText(registration.pk);
        if (!entries.has(key)) entries.set(key, { registration, level: permission?.level });
      }
    }
    return entries;
  };
}
