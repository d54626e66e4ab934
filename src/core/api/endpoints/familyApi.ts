import { liveHome } from '../../family/liveHome';
import { leaveHome } from '../../family/lostHome';
import type { Family, FamilySummary, ResourceId } from '../../model/types';
import { normalizeFamilyDeep } from '../../model/merge';
import { sameID } from '../../model/records';
import { isValidFamilyList, mergeFamilyZonePermissions } from '../../model/validate';
import { addNamed } from '../additions';
import { api, inTurn, loadHome } from '../client';
import { GONE, isAccessRefused } from '../http';
import { ifGone, overwrite, type Overwrite, readAs, unlessDone } from '../lostReply';
import { path } from '../path';
import type { ApiRequestOptions, ApiResponse, ChangeOptions } from '../response';
import { tellHome } from '../tellHome';
import { zoneApi } from './zoneApi';

/** Joins a home with the rights in its rooms. Only a refusal means lost access. */
function joinHome(home: ApiResponse, zones: ApiResponse): ApiResponse<Family> {
  const overtaken = [home, zones].find((reply) => reply.cancelled || reply.stale);
  if (overtaken && !overtaken.ok) return overtaken;
  if (!home.ok) return { ...home, accessUnavailable: isAccessRefused(home) };
  if (!zones.ok) {
    return { ...zones, accessUnavailable: isAccessRefused(zones), permissionReadFailed: true };
  }
  const family = mergeFamilyZonePermissions(home.data, zones.data);
  if (family) return { ...home, data: normalizeFamilyDeep(family) };
  return { ok: false, problem: 'INVALID_RESPONSE', data: null, accessUnavailable: false };
}

async function getFamilyDeep(
  pk: ResourceId,
  options: ApiRequestOptions = {},
): Promise<ApiResponse<Family>> {
  try {
    const zones = zoneApi.getZoneList(pk, { ...options, isPartOfHome: true });
    const join = async (home: ApiResponse) => joinHome(home, await zones);
    return await loadHome(path`family/deep/${pk}`, options, join);
  } catch (exception) {
    return { ok: false, problem: 'CLIENT_ERROR', data: null, exception };
  }
}

const LIST = 'family/list';

/** One home as the list tells of it: the service has no address for it alone. */
async function readListed(list: Promise<ApiResponse>, pk: ResourceId) {
  const reply = await readAs(list, isValidFamilyList);
  if (!reply.ok) return reply;
  const home = reply.data.find((entry) => sameID(entry.pk, pk));
  return home ? { ...reply, data: home } : GONE;
}

interface NewHome {
  name: string;
  /** What the same form sent at first: nobody may have answered that. */
  firstName: string;
  body: FormData;
  /** Makes of the home from an earlier try what is wanted now. */
  change: Overwrite<FamilySummary, FormData>;
}

export const familyApi = {
  getFamilyList: (options?: ApiRequestOptions) => api.get(LIST, undefined, options),

  /** A home with its rooms and devices, cut to what the user may see. Never rejects. */
  getFamilyDeep,

  getFamily: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`family/${pk}`, undefined, options),

  getFamilyPermission: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`family/permission/${pk}`, undefined, options),

  createFamily: ({ body, change: rest, ...names }: NewHome, options?: ChangeOptions) =>
    inTurn('family/0', (calls) => {
      const list = () => readAs(calls.get(LIST, undefined, options), isValidFamilyList);
      const send = () => calls.post('family/0', body, options);
      const change = (pk: ResourceId) => familyApi.updateFamily(pk, rest, options);
      return addNamed({ path: LIST, ...names }, { list, send, change });
    }),

  updateFamily(
    this: void,
    pk: ResourceId,
    change: Overwrite<FamilySummary, FormData>,
    options?: ChangeOptions,
  ) {
    const address = path`family/${pk}`;
    const reply = inTurn(address, (calls) => {
      const read = async () => {
        const home = await readListed(calls.get(LIST, undefined, options), pk);
        if (isAccessRefused(home)) liveHome.doubt();
        return home;
      };
      const write = (body: FormData) => calls.put(address, body, options);
      return overwrite({ read, write }, change);
    });
    return tellHome(reply, liveHome.takeSummary);
  },

  /** The owner deletes the home; everyone else leaves it. */
  deleteFamily(this: void, pk: ResourceId, options?: ChangeOptions) {
    const address = path`family/${pk}`;
    const send = () =>
      inTurn(address, async (calls) => {
        const read = () => readListed(calls.get(LIST, undefined, options), pk);
        return unlessDone(await calls.delete(address, undefined, options), read, ifGone);
      });
    return leaveHome(pk, send);
  },
};
