import { familyApi } from '../../../../core/api/endpoints/familyApi';
import type { ApiRequestOptions } from '../../../../core/api/response';
import { liveHome } from '../../../../core/family/liveHome';
import { sameID } from '../../../../core/model/records';
import type { ResourceId } from '../../../../core/model/types';
import { isDemoDevice } from '../../../deviceIdentity';
import type { GatewayRead } from './createGatewayInventoryRefresh';

/** Reads the home anew, which takes the news of all its devices, and answers with the one gateway. */
export async function readGateway(
  pk: ResourceId,
  options: ApiRequestOptions,
): Promise<GatewayRead> {
  const { family } = liveHome.getSnapshot();
  if (!family) return { ok: false };
  const held = liveHome.device(pk);
  // The service knows nothing of the demo home.
  if (held && isDemoDevice(held)) return { ok: true, data: held };
  const askedAt = liveHome.moment();
  const reply = await familyApi.getFamilyDeep(family.pk, { ...options, aside: true });
  if (!reply.ok) return reply;
  if (!sameID(liveHome.getSnapshot().family?.pk, family.pk)) return { ok: false };
  liveHome.takeHome(reply.data, askedAt);
  const registrations = reply.data.zones.flatMap((zone) => zone.registrations);
  const data = registrations.find((registration) => sameID(registration.pk, pk));
  return data ? { ok: true, data } : { ok: false };
}
