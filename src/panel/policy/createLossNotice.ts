import { tellLostHome } from '../../core/family/lostHome';
import { isPlainRecord, sameID } from '../../core/model/records';
import type { FamilySummary } from '../../core/model/types';
import type { PanelPolicy } from '../../core/panel/types';
import type { Claim } from './claims';
import type { Kept, LostHome } from './panelStorage';

/** Tells of a home that the account no longer has, also if it was lost while the panel was off. */
export function createLossNotice(kept: Kept<LostHome | null>) {
  /** The home whose notice waits for a reader. */
  let told: string | null = null;

  return {
    async note(
      { hold }: Claim,
      { homeID, homeName }: PanelPolicy,
      accessibleHomes: readonly FamilySummary[],
    ): Promise<void> {
      const isLost = (id: string) => !accessibleHomes.some(({ pk }) => sameID(pk, id));
      const known = await hold(kept.read());
      const missed = isLostHome(known) && isLost(known.pk) ? known : null;
      const isNew = homeID !== null && homeName && homeID !== missed?.pk && isLost(homeID);
      const lost = isNew ? { pk: homeID, name: homeName, isRead: false } : missed;
      if (lost !== known) await hold(kept.keep(lost));
      // Every check of the panel notes this, and one notice is enough.
      if (lost?.pk === told) return;
      told = lost?.pk ?? null;
      if (lost && !lost.isRead) tellLostHome(lost, () => void kept.keep({ ...lost, isRead: true }));
    },

    /** The account leaves: whoever signs in next has not lost what this one had. */
    async forget(homeID: string): Promise<void> {
      told = null;
      await kept.keep({ pk: homeID, name: '', isRead: true });
    },
  };
}

const isLostHome = (value: unknown): value is LostHome =>
  isPlainRecord(value) && typeof value['pk'] === 'string' && typeof value['name'] === 'string';
