import { accessForLevel, type DeviceAccess, isAccessLevel } from '../model/access';
import type { RegistrationReport } from '../model/merge';
import { idText, isPlainRecord, sameID } from '../model/records';
import type { Family, FamilySummary, Registration, ResourceId, Zone } from '../model/types';
import { isValidFamilySummary, isValidRegistration } from '../model/validate';
import { keepSame } from '../shapes/keepSame';
import { createStore, type Unsubscribe } from '../shapes/store';
import { until } from '../shapes/until';
import { createDoubts } from './doubts';
import {
  afterReply,
  afterReport,
  afterSettings,
  EARLIER,
  type HeldDevice,
  heldSince,
  type ToldChannels,
} from './heldDevice';

export interface LiveHomeState {
  /** The home that screens show and act on, cut to what the user may see. */
  readonly family: Family | null;
  /** False while the home is read: its rights may have changed, so nothing is sent or saved. */
  readonly isConfirmed: boolean;
  /** When it was so, for a home that an earlier run left and the service has not told of yet. */
  readonly asOf: number | null;
}

type DeviceListener = (told: ToldChannels) => void;

/** What became of the home or its rooms after a reply to one of the user's own changes. */
interface HomeNews {
  readonly moment: number;
  readonly apply: (home: Family) => Family;
}

/** Milliseconds that anybody waits for the rights while the home is read. */
const RIGHTS_TIMEOUT = 5000;

/** How much early news is kept: more than a busy home reports while one reply is on its way. */
const MOST_EARLY_NEWS = 500;

const NOTHING: ToldChannels = new Set();
const NO_HOME: LiveHomeState = { family: null, isConfirmed: false, asOf: null };

/**
 * All that is known of the selected home and its devices, once. The newest news of a field wins, and a
 * reply is as old as the moment in which it was asked for. Between states of a channel versions decide.
 */
export function createLiveHome() {
  const store = createStore(NO_HOME);
  const listeners = new Map<string, Set<{ hear: DeviceListener }>>();
  const doubts = createDoubts();
  let devices = new Map<string, HeldDevice>();
  let pks: readonly ResourceId[] = [];
  const removedAt = new Map<string, number>();
  /** The user's own changes, oldest first: a reply on its way may not know of them yet. */
  let homeNews: readonly HomeNews[] = [];
  /** Held also while another home loads, to return to if that fails. */
  let family: Family | null = null;
  let listedAt = 0;
  let asOf: number | null = null;
  let toldAt = 0;
  let early: { pk: unknown; moment: number; take: () => void }[] = [];
  let shown = { isShown: false, isConfirmed: false };
  let now = 0;

  /** Moments are counted, not timed: no two pieces of news share one. */
  const nextMoment = () => (now += 1);
  const heldOf = (pk: unknown) => devices.get(idText(pk) ?? '');
  /** Nothing is merged into what an earlier run left: a device may have begun anew since. */
  const toldOf = (pk: unknown) => {
    const held = heldOf(pk);
    return held && held.repliedAt > EARLIER ? held : undefined;
  };

  function publish(): void {
    const { isShown, isConfirmed } = shown;
    const isRight = isConfirmed && asOf === null;
    const next = isShown ? { family, isConfirmed: isRight, asOf } : NO_HOME;
    const last = store.getSnapshot();
    const isSame = next.isConfirmed === last.isConfirmed && next.asOf === last.asOf;
    if (next.family !== last.family || !isSame) store.publish(next);
  }

  function tell(pk: unknown, told: ToldChannels): void {
    [...(listeners.get(idText(pk) ?? '') ?? [])].forEach((listener) => listener.hear(told));
  }

  /** Tells everybody: after news of the home as a whole, rights included. */
  function publishHome(): void {
    publish();
    [...listeners.keys()].forEach((key) => tell(key, NOTHING));
  }

  /** Puts the devices into the rooms of the home, in the order in which they are held. */
  function furnish(home: Family): void {
    const rooms = new Map<string, Registration[]>();
    home.zones.forEach(({ pk }) => rooms.set(String(pk), []));
    devices.forEach(({ zonePK, registration }) => rooms.get(String(zonePK))?.push(registration));
    const zones = home.zones.map((zone) => ({
      ...zone,
      registrations: rooms.get(String(zone.pk)) ?? [],
    }));
    family = keepSame(family, { ...home, zones });
    // One record a device: the room holds the very object that its readers get.
    for (const zone of family.zones) {
      for (const registration of zone.registrations) {
        const held = heldOf(registration.pk);
        if (held) devices.set(String(registration.pk), { ...held, registration });
      }
    }
    pks = keepSame(
      pks,
      family.zones.flatMap((zone) => zone.registrations.map(({ pk }) => pk)),
    );
  }

  /** One device changed: the other rooms and devices stay the same objects. */
  function replace(held: HeldDevice, next: HeldDevice): void {
    const changed = keepSame(held.registration, next.registration);
    devices.set(String(held.registration.pk), { ...next, registration: changed });
    if (!family || changed === held.registration) return;
    const zones = family.zones.map((zone) =>
      sameID(zone.pk, held.zonePK)
        ? {
            ...zone,
            registrations: zone.registrations.map((registration) =>
              registration === held.registration ? changed : registration,
            ),
          }
        : zone,
    );
    family = { ...family, zones };
    publish();
  }

  /** Keeps the news of a device that no reply has listed yet: the reply on its way may be older. */
  function keepEarly(pk: unknown, moment: number, take: () => void): void {
    early.push({ pk, moment, take });
    if (early.length > MOST_EARLY_NEWS) early.shift();
  }

  function takeEarlyNews(askedAt: number): void {
    const known = early.filter(({ pk }) => toldOf(pk));
    early = early.filter(({ pk }) => !toldOf(pk));
    known.filter(({ moment }) => moment > askedAt).forEach(({ take }) => take());
  }

  function takeReport(report: RegistrationReport, moment: number): void {
    const held = toldOf(report.pk);
    if (!held) return keepEarly(report.pk, moment, () => takeReport(report, moment));
    const news = afterReport(held, report, moment);
    if (!news) return;
    replace(held, news.held);
    tell(report.pk, news.told);
  }

  function takeSettings(pk: ResourceId, settings: unknown, moment: number): void {
    const held = toldOf(pk);
    if (!held) return keepEarly(pk, moment, () => takeSettings(pk, settings, moment));
    const next = afterSettings(held, settings, moment);
    if (next === held) return;
    replace(held, next);
    tell(pk, NOTHING);
  }

  function changeHome(apply: HomeNews['apply']): void {
    homeNews = [...homeNews, { moment: nextMoment(), apply }];
    if (!family) return;
    furnish(apply(family));
    publishHome();
  }

  const changeRooms = (apply: (rooms: readonly Zone[]) => readonly Zone[]) =>
    changeHome((home) => ({ ...home, zones: apply(home.zones) }));

  function forget(): void {
    doubts.reset();
    devices = new Map();
    pks = [];
    removedAt.clear();
    homeNews = [];
    family = null;
    listedAt = 0;
    asOf = null;
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    /** Take it before asking the service for anything that ends up here, and hand it over with the reply. */
    moment: nextMoment,

    /** When the service last told of the whole home, by the clock. */
    toldAt: () => toldAt,

    /** The keys of all devices: the same list until one comes or goes. */
    pks: () => pks,

    device: (pk: unknown): Registration | null =>
      (shown.isShown && heldOf(pk)?.registration) || null,

    /** What the user may do with a device by the level of its room, as it was confirmed last. */
    access(pk: unknown): DeviceAccess {
      const zonePK = shown.isShown ? heldOf(pk)?.zonePK : undefined;
      const zone = family?.zones.find((candidate) => sameID(candidate.pk, zonePK));
      return accessForLevel(zone?.permission?.level);
    },

    /** Waits a while for a home that is read. False when it has gone, or when the signal aborts. */
    async confirmed(signal?: AbortSignal): Promise<boolean> {
      const isSettled = ({ family: home, isConfirmed: holds }: LiveHomeState) => holds || !home;
      await until(store, isSettled, { patience: RIGHTS_TIMEOUT, signal });
      return !signal?.aborted && store.getSnapshot().isConfirmed;
    },

    /** Hears of everything that concerns one device, also of a report that changes nothing. */
    follow(pk: ResourceId, hear: DeviceListener): Unsubscribe {
      const key = String(pk);
      const listener = { hear };
      const group = listeners.get(key) ?? new Set();
      listeners.set(key, group.add(listener));
      return () => {
        group.delete(listener);
        if (group.size === 0 && listeners.get(key) === group) listeners.delete(key);
      };
    },

    /** Shows a home as it was then, until the service tells of it. */
    takeEarlier(left: Family, then: number): void {
      forget();
      for (const { pk: zonePK, registrations } of left.zones) {
        for (const registration of registrations) {
          devices.set(String(registration.pk), heldSince(EARLIER, registration, zonePK));
        }
      }
      asOf = then;
      furnish(left);
      shown = { isShown: true, isConfirmed: false };
      publishHome();
    },

    /** Takes a home that was checked. One that was asked for before the held one changes nothing. */
    takeHome(listed: Family, askedAt: number): void {
      if (!sameID(listed.pk, family?.pk)) forget();
      if (askedAt < listedAt) return;
      listedAt = askedAt;
      asOf = null;
      toldAt = Date.now();
      const before = new Map([...devices].filter(([, held]) => held.repliedAt > EARLIER));
      devices = new Map();
      homeNews = homeNews.filter(({ moment }) => moment > askedAt);
      const home = homeNews.reduce((known, { apply }) => apply(known), listed);
      for (const zone of home.zones) {
        for (const registration of zone.registrations) {
          const key = String(registration.pk);
          if ((removedAt.get(key) ?? 0) > askedAt) continue;
          devices.set(key, afterReply(before.get(key), registration, zone, askedAt));
        }
      }
      before.forEach((held, key) => {
        // The device was added after this list was asked for.
        if (held.repliedAt > askedAt && !devices.has(key)) devices.set(key, held);
      });
      furnish(home);
      takeEarlyNews(askedAt);
      publishHome();
    },

    /** Takes the service's reply about the home itself, which has another name or picture now. */
    takeSummary(this: void, reply: unknown): void {
      if (!isValidFamilySummary(reply) || !sameID(reply.pk, family?.pk)) return;
      const { name, family_pic } = reply;
      changeHome((home) => ({ ...home, name, family_pic: family_pic ?? home.family_pic }));
    },

    /** Takes the service's reply about a room that was renamed, or made in that home. */
    takeRoom(this: void, reply: unknown, madeIn?: ResourceId): void {
      if (!isValidFamilySummary(reply)) return;
      const { pk, name } = reply;
      const isIt = (room: Zone) => sameID(room.pk, pk);
      for (const [key, held] of devices) {
        if (!sameID(held.zonePK, pk)) continue;
        devices.set(key, { ...held, registration: { ...held.registration, zone: { pk, name } } });
      }
      const isOurs = madeIn !== undefined && sameID(madeIn, family?.pk);
      const made = isOurs ? newRoom(reply) : [];
      changeRooms((rooms) =>
        rooms.some(isIt)
          ? rooms.map((room) => (isIt(room) ? { ...room, name } : room))
          : [...rooms, ...made],
      );
    },

    /** The room was deleted, and its devices with it. */
    removeRoom(pk: ResourceId): void {
      for (const [key, { zonePK }] of devices) if (sameID(zonePK, pk)) devices.delete(key);
      changeRooms((rooms) => rooms.filter((room) => !sameID(room.pk, pk)));
    },

    /** Takes the service's reply about a single device, which may be new or stand in another room now. */
    takeReply(reply: unknown, askedAt: number): void {
      if (!family || !isValidRegistration(reply)) return;
      const key = String(reply.pk);
      const held = devices.get(key);
      const isOfHome = reply.family ? sameID(reply.family.pk, family.pk) : held !== undefined;
      const zonePK = reply.zone?.pk ?? held?.zonePK;
      const zone = family.zones.find(({ pk }) => sameID(pk, zonePK));
      // The device was deleted, or is missing in a newer list of the home.
      const isGone = (removedAt.get(key) ?? 0) > askedAt || (!held && askedAt < listedAt);
      if (!isOfHome || !zone || isGone) return;
      devices.set(key, afterReply(toldOf(key), reply, zone, askedAt));
      furnish(family);
      takeEarlyNews(askedAt);
      publish();
      tell(key, NOTHING);
    },

    /** Takes what a device reports live. */
    takeReport: (report: RegistrationReport): void => takeReport(report, nextMoment()),

    /** Takes the settings that a device reports. */
    takeSettings: (pk: ResourceId, settings: unknown): void =>
      takeSettings(pk, settings, nextMoment()),

    /**
     * Others may have deleted or taken away what is on the screen: a device kept silent though the service
     * answers, or the service refused something. The home is read anew, at once or a while after the last time.
     */
    doubt: (): void => doubts.raise(),
    whenDoubted: doubts.subscribe,

    /** Puts what the app itself found out about a device into its record. */
    change(pk: ResourceId, make: (held: Registration) => Registration): void {
      const held = heldOf(pk);
      if (!held) return;
      replace(held, { ...held, registration: make(held.registration) });
      tell(pk, NOTHING);
    },

    /** The device was deleted. */
    remove(pk: ResourceId): void {
      removedAt.set(String(pk), nextMoment());
      if (!family || !devices.delete(String(pk))) return;
      furnish(family);
      publish();
      tell(pk, NOTHING);
    },

    /** Whether the home is on the screen, and whether its rights hold. */
    show(next: { isShown: boolean; isConfirmed: boolean }): void {
      if (next.isShown === shown.isShown && next.isConfirmed === shown.isConfirmed) return;
      shown = next;
      publishHome();
    },

    clear(): void {
      forget();
      early = [];
      shown = { isShown: false, isConfirmed: false };
      publishHome();
    },
  };
}

export type LiveHome = ReturnType<typeof createLiveHome>;

/** The home on the screen. The wall panel's rules read it as well. */
export const liveHome = createLiveHome();

/** None while the user's right to it is not known: the next reading tells. */
function newRoom({ pk, name, ...more }: FamilySummary): Zone[] {
  const permission = 'permission' in more && isPlainRecord(more.permission) ? more.permission : {};
  const { level } = permission;
  return isAccessLevel(level) ? [{ pk, name, permission: { level }, registrations: [] }] : [];
}
