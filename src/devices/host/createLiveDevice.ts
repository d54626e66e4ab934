import { replaceDeviceAccessMetadata } from '../../core/model/access';
import {
  isAnotherDevice,
  normalizeRegistration,
  type RegistrationReport,
} from '../../core/model/merge';
import { applySettingsFeedback } from '../../core/model/settings';
import type { DeviceAccessContext, Registration } from '../../core/model/types';
import type { PanelOwner } from '../../core/panel/types';
import { createStore, type Unsubscribe } from '../../core/shapes/store';
import type { UserWebsocket } from '../../core/socket/userWebsocket';
import { levelAccess } from '../deviceAccess';
import { commandOwner, isDemoDevice } from '../deviceIdentity';
import type { InteractionOwner } from '../interaction/interactionOwner';
import type { LiveRules } from './liveRules';

export type LiveRegistrationListener = (
  report: RegistrationReport,
  sourceRegistration: Registration,
) => void;

export interface LiveDeviceInput {
  /** As the card shows it. */
  registration: Registration;
  /** As the home lists it. Another record means that the home was loaded again. */
  source: Registration;
  accessContext: DeviceAccessContext;
  rules: LiveRules;
  onLiveRegistration?: LiveRegistrationListener;
}

export interface LiveDevicePorts {
  socket: Pick<UserWebsocket, 'send' | 'subscribe' | 'subscribeConnection'>;
  /** The screen that shows the device. */
  owner: InteractionOwner;
  capturePanelOwner: () => PanelOwner;
}

/**
 * The live copy of one device. It is merged into and never reset. While its screen is in front it
 * follows the device's reports and no others.
 */
export function createLiveDevice(
  initial: LiveDeviceInput,
  { socket, owner, capturePanelOwner }: LiveDevicePorts,
) {
  const store = createStore(normalizeRegistration(initial.registration));
  let input = initial;
  let isMounted = false;
  let followed: { scope: string; stop: Unsubscribe } | null = null;

  function requestState(): void {
    if (!input.rules.asksForState) return;
    const message = { command: 'get_state', pk: input.registration.pk } as const;
    // A refusal is nothing to act on: the next connection asks again.
    socket.send(message, { panelOwner: capturePanelOwner() }).catch(() => undefined);
  }

  function takeReport(report: RegistrationReport): void {
    const { source, rules, onLiveRegistration } = input;
    if (isAnotherDevice(input.registration, report)) return;
    onLiveRegistration?.(report, source);
    const held = store.getSnapshot();
    if (report.device) store.publish(rules.takeReport(held, report));
    else if (report.permission) store.publish({ ...held, permission: report.permission });
  }

  function takeSettings(settings: unknown): void {
    const held = store.getSnapshot();
    const next = applySettingsFeedback(held, settings);
    if (next !== held) store.publish(next);
  }

  function follow(canUse: boolean): Unsubscribe {
    const { pk } = input.registration;
    const stops = [
      socket.subscribe('new_state', pk, ({ registration }) => takeReport(registration)),
    ];
    if (canUse) {
      stops.push(socket.subscribe('settings_update', pk, ({ settings }) => takeSettings(settings)));
    }
    requestState();
    let isFirst = true;
    stops.push(
      socket.subscribeConnection(({ connected }) => {
        // The first notice comes at once and brings no news.
        if (connected && !isFirst) requestState();
        isFirst = false;
      }),
    );
    return () => stops.forEach((stop) => stop());
  }

  /** Starts, stops or renews the subscriptions when what they depend on changed. */
  function followAsAllowed(): void {
    const { registration, accessContext, rules } = input;
    const access = levelAccess({ ...registration, __accessContext: accessContext });
    const isWanted =
      isMounted && owner.getSnapshot() && access.canView && !isDemoDevice(registration);
    const scope = isWanted
      ? JSON.stringify([commandOwner(registration), access.canUse, rules.asksForState])
      : null;
    if (scope === (followed?.scope ?? null)) return;
    followed?.stop();
    followed = scope === null ? null : { scope, stop: follow(access.canUse) };
  }

  function takeListed(previous: LiveDeviceInput): void {
    const { registration, source, rules } = input;
    const held = store.getSnapshot();
    const merged = rules.takeListed(held, registration);
    // A list without rights takes them away; a card that shows an older list does not.
    const isBare = source !== previous.source && !Object.hasOwn(registration, 'permission');
    const next = isBare ? replaceDeviceAccessMetadata(merged, registration) : merged;
    // Most devices are the same after the home was loaded again: they need not be drawn twice.
    if (JSON.stringify(next) !== JSON.stringify(held)) store.publish(next);
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    /** Takes what the card hands over, whenever it changes. */
    update(next: LiveDeviceInput): void {
      const previous = input;
      input = next;
      if (next.registration !== previous.registration || next.source !== previous.source) {
        takeListed(previous);
      }
      followAsAllowed();
    },

    /** Runs while the card is shown. Returns the function that ends it. */
    start(): Unsubscribe {
      isMounted = true;
      followAsAllowed();
      const stop = owner.subscribe(followAsAllowed);
      return () => {
        isMounted = false;
        stop();
        followAsAllowed();
      };
    },
  };
}

export type LiveDevice = ReturnType<typeof createLiveDevice>;
