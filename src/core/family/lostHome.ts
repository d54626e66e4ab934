import { i18n } from '../../i18n/i18n';
import { idText } from '../model/records';
import type { FamilySummary, ResourceId } from '../model/types';
import { showNotice } from '../notices';

/** The homes that people left or deleted on this very phone: nobody need tell them. */
const left = new Set<string>();

/** Sends the request that leaves or deletes a home. Without an answer it may have worked all the same. */
export async function leaveHome<Reply extends { ok: boolean; status?: number | null }>(
  pk: ResourceId,
  send: () => Promise<Reply>,
): Promise<Reply> {
  left.add(String(pk));
  const reply = await send();
  if (!reply.ok && reply.status) left.delete(String(pk));
  return reply;
}

/**
 * Says that the service no longer gives access to a home. Somebody has to answer, or the next press would
 * reach a device of the home that takes its place.
 */
export function tellLostHome(
  home: Pick<FamilySummary, 'pk' | 'name'> | null | undefined,
  onRead = () => {},
): void {
  if (!home || left.has(idText(home.pk) ?? '')) return;
  showNotice({
    message: i18n.t('home.accessEndedTitle'),
    description: i18n.t('home.accessEnded', { family: home.name }),
    type: 'warning',
    onRead,
  });
}
