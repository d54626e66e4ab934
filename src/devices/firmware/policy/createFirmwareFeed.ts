/*
 * Turns news of the selected home, the connection and the app's foreground into calls on the
 * firmware policy. `start` runs `update` at once and again whenever the home reports a change;
 * `update` configures the policy and, for a new owner or device list, replaces the subscriptions
 * that `follow` opens. `followed` holds the current set, so that it can be closed before the next
 * one opens or when the home goes.
 */
import type { LiveHome } from '../../../core/family/liveHome';
import { isMockRegistrationPk } from '../../../core/flags';
import type { ResourceId } from '../../../core/model/types';
import type { SessionSnapshot } from '../../../core/session/createSessionController';
import type { ReadableStore, Unsubscribe } from '../../../core/shapes/store';
import type { UserWebsocket } from '../../../core/socket/userWebsocket';
import type { FirmwarePolicy } from './createFirmwarePolicy';
import { FIRMWARE_POLICY_OFF, type FirmwareHome } from './firmwareScope';

export interface FirmwareFeedPorts extends Pick<
  FirmwareHome,
  'requestDetail' | 'requestMetadata' | 'refreshHome' | 'onAmbiguous'
> {
  policy: FirmwarePolicy;
  home: LiveHome;
  socket: Pick<UserWebsocket, 'send' | 'subscribe' | 'subscribeConnection'>;
  /** Whether the app lies open before the person. */
  foreground: { getSnapshot: () => boolean; subscribe: (listener: () => void) => Unsubscribe };
  session: Pick<ReadableStore<Pick<SessionSnapshot, 'generation'>>, 'getSnapshot'>;
}

/** Keeps the firmware policy told of the selected home, its devices and the connection. */
export function createFirmwareFeed({
  policy,
  home,
  socket,
  foreground,
  session,
  ...requests
}: FirmwareFeedPorts) {
  let followed: { owner: string; pks: readonly ResourceId[]; stop: Unsubscribe } | null = null;
  let wasConfirmed = false;

  function follow(pks: readonly ResourceId[]): Unsubscribe {
    // Starts as false, so the first report of an open connection counts as a change and reads the
    // devices.
    let isConnected = false;
    let isForeground = foreground.getSnapshot();
    const stops = pks.flatMap((pk) => [
      home.follow(pk, () => policy.follow(pk)),
      socket.subscribe('firmware_update', pk, policy.progress),
    ]);
    stops.push(
      socket.subscribeConnection(({ connected }) => {
        if (connected && !isConnected) void policy.refreshAll();
        if (!connected && isConnected) policy.interrupt();
        isConnected = connected;
      }),
      foreground.subscribe(() => {
        const wasForeground = isForeground;
        isForeground = foreground.getSnapshot();
        policy.setActive(isForeground);
        if (isForeground && !wasForeground) void policy.refreshAll();
      }),
    );
    return () => stops.forEach((stop) => stop());
  }

  function leave(): void {
    followed?.stop();
    followed = null;
    policy.configure(FIRMWARE_POLICY_OFF);
  }

  function update(): void {
    const { family, isConfirmed } = home.getSnapshot();
    const hasJustLoaded = isConfirmed && !wasConfirmed;
    wasConfirmed = isConfirmed;
    // The devices of the demo home have no firmware.
    if (!family || isMockRegistrationPk(family.pk)) {
      if (followed) leave();
      return;
    }
    // Joins session and home, as in `3:7`, so the same home in a new session counts as another
    // owner.
    const owner = `${session.getSnapshot().generation}:${family.pk}`;
    const pks = home.pks();
    // The lists are compared by identity: a new array with equal keys still renews the
    // subscriptions.
    const isSame = followed?.owner === owner && followed.pks === pks;
    // Reports of single devices reach the policy by themselves.
    if (isSame && !hasJustLoaded) return;
    policy.configure({
      ...requests,
      enabled: true,
      owner,
      active: foreground.getSnapshot(),
      home,
      send: (message) => socket.send(message),
    });
    // Must come after `configure`, because the policy looks each device up in the home it was
    // configured with.
    pks.forEach(policy.follow);
    if (!isSame) {
      followed?.stop();
      followed = { owner, pks, stop: follow(pks) };
    } else void policy.refreshAll();
  }

  return {
    /** Returns the function that ends it. */
    start(): Unsubscribe {
      update();
      const stop = home.subscribe(update);
      return () => {
        stop();
        leave();
      };
    },
  };
}
