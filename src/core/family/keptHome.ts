import { isPlainRecord, sameID } from '../model/records';
import type { Family, ResourceId } from '../model/types';
import { isValidDeepFamily } from '../model/validate';
import { markOf } from '../session/sessionMark';
import type { LiveHome } from './liveHome';

/** What the last run knew, for the next one to show while it asks the service. */
export interface KeptHome {
  family: Family;
  /** The brand's record, unchecked. */
  brand: unknown;
  /** When the home was so. */
  savedAt: number;
}

interface KeptHomePorts {
  /** Names brand and version: another version may hold homes in another shape. */
  madeBy: string;
  storage: {
    get: () => Promise<unknown>;
    getKept: () => Promise<unknown>;
    keep: (make: () => object | null) => Promise<unknown>;
    removeKept: () => Promise<unknown>;
  };
  home: Pick<LiveHome, 'getSnapshot' | 'subscribe'>;
  /** The token of the session in force. */
  token: () => string | null;
  brand: () => unknown;
  /** Calls the listener when the app leaves the front: it may never come back. */
  onLeave: (listener: () => void) => () => void;
}

/** Milliseconds after the home was read: by then the start is long over. */
const CALM = 5000;
/** Phones hand out no record of more than 2 MB. */
const MOST_DEVICES = 1000;

export function createKeptHome({ madeBy, storage, home, token, brand, onLeave }: KeptHomePorts) {
  /** The home that was read last, and the session in which that was. */
  let shown: { pk: ResourceId; token: string | null } | null = null;

  function makeRecord(): object | null {
    const { family, isConfirmed } = home.getSnapshot();
    const current = token();
    // After a sign-out the home stands until the next one is read.
    if (!family || !isConfirmed || !current || current !== shown?.token) return null;
    if (countDevices(family) > MOST_DEVICES) return null;
    const kept: KeptHome = { family, brand: brand(), savedAt: Date.now() };
    return { ...kept, session: markOf(current), madeBy };
  }

  const keep = () => void storage.keep(makeRecord);

  return {
    /** The home that was on the screen last, if it was in this very session. Never rejects. */
    async read(restored: Promise<string | null>): Promise<KeptHome | null> {
      const [record, chosen, current] = await Promise.all([
        storage.getKept(),
        storage.get(),
        restored,
      ]);
      if (!isPlainRecord(record) || !isPlainRecord(chosen) || !current) return null;
      const { family, brand: known, savedAt } = record;
      const isOurs = record['session'] === markOf(current) && record['madeBy'] === madeBy;
      if (!isOurs || !isValidDeepFamily(family) || !sameID(family.pk, chosen['pk'])) return null;
      return typeof savedAt === 'number' ? { family, brand: known, savedAt } : null;
    },

    /** Keeps the home on the screen from now on: soon after it was read, and when the app is left. */
    start(): () => void {
      let timer: ReturnType<typeof setTimeout> | undefined;
      const stopFollowing = home.subscribe(({ family, isConfirmed }) => {
        const isSame = sameID(family?.pk, shown?.pk) && shown?.token === token();
        if (isSame || (family ? !isConfirmed : !shown)) return;
        clearTimeout(timer);
        shown = family && { pk: family.pk, token: token() };
        if (family) timer = setTimeout(keep, CALM);
        // The home was lost, or given up for another one.
        else void storage.removeKept();
      });
      const stopLeaving = onLeave(keep);
      return () => {
        clearTimeout(timer);
        stopFollowing();
        stopLeaving();
      };
    },
  };
}

const countDevices = (family: Family) =>
  family.zones.reduce((count, zone) => count + zone.registrations.length, 0);
