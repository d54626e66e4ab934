import { i18n } from '../../i18n/i18n';
import { idText } from '../model/records';
import type { FamilySummary, ResourceId } from '../model/types';
import { showNotice } from '../notices';

/** The homes that people are leaving or deleting on this very phone: nobody need tell them. */
const leaving = new Set<string>();

/**
 * Sends the request that leaves or deletes a home. Whoever was told that it failed hears of the loss if it
 * worked all the same, and whoever is invited again hears of the next one.
 */
export async function leaveHome<Reply>(pk: ResourceId, send: () => Promise<Reply>): Promise<Reply> {
  leaving.add(String(pk));
  try {
    return await send();
  } finally {
    leaving.delete(String(pk));
  }
}

/**
 * Says that the service no longer gives access to a home. Somebody has to answer, or the next press would
 * reach a device of the home that takes its place.
 */
export function tellLostHome(
  home: Pick<FamilySummary, 'pk' | 'name'> | null | undefined,
  onRead = () => {},
): void {
  if (!home || leaving.has(idText(home.pk) ?? '')) return;
  showNotice({
    message: i18n.t('home.accessEndedTitle'),
    description: i18n.t('home.accessEnded', { family: home.name }),
    type: 'warning',
    onRead,
  });
}
