import { viewableZoneRegistrations } from '../../core/model/access';
import { mergeDeviceRegistration } from '../../core/model/merge';
import { sameID } from '../../core/model/records';
import type { Registration, Zone } from '../../core/model/types';
import { createStore, type Unsubscribe } from '../../core/shapes/store';
import type { UserWebsocket } from '../../core/socket/userWebsocket';
import { buildZoneSummary, type ZoneSummary } from './zoneSummary';

/**
 * A room's figures, kept true by the reports of its devices. It speaks up only when a figure changes,
 * so a report redraws at most the card of its own room.
 */
export function createLiveZoneSummary(zone: Zone, socket: Pick<UserWebsocket, 'subscribe'>) {
  let registrations = viewableZoneRegistrations(zone);
  const store = createStore(buildZoneSummary({ registrations }));

  function show(next: Registration[]): void {
    registrations = next;
    const summary = buildZoneSummary({ registrations });
    if (!isSameSummary(summary, store.getSnapshot())) store.publish(summary);
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    /** Takes the room as the home lists it, and follows its devices until the returned call. */
    follow(listed: Zone): Unsubscribe {
      show(viewableZoneRegistrations(listed));
      const stops = registrations.map(({ pk }) =>
        socket.subscribe('new_state', pk, ({ registration: report }) =>
          show(
            registrations.map((held) =>
              sameID(held.pk, pk) ? mergeDeviceRegistration(held, report) : held,
            ),
          ),
        ),
      );
      return () => stops.forEach((stop) => stop());
    },
  };
}

function isSameSummary(one: ZoneSummary, other: ZoneSummary): boolean {
  return JSON.stringify(one) === JSON.stringify(other);
}
