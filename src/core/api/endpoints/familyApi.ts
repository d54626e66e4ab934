import type { Family, ResourceId } from '../../model/types';
import { normalizeFamilyDeep } from '../../model/merge';
import { mergeFamilyZonePermissions } from '../../model/validate';
import { api, loadHome } from '../client';
import { isAccessRefused } from '../http';
import { path } from '../path';
import type { ApiRequestOptions, ApiResponse, ChangeOptions } from '../response';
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
    const zones = zoneApi.getZoneList(pk, options);
    const join = async (home: ApiResponse) => joinHome(home, await zones);
    return await loadHome(path`family/deep/${pk}`, options, join);
  } catch (exception) {
    return { ok: false, problem: 'CLIENT_ERROR', data: null, exception };
  }
}

export const familyApi = {
  getFamilyList: (options?: ApiRequestOptions) => api.get('family/list', undefined, options),

  /** A home with its rooms and devices, cut to what the user may see. Never rejects. */
  getFamilyDeep,

  getFamily: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`family/${pk}`, undefined, options),

  getFamilyPermission: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`family/permission/${pk}`, undefined, options),

  createFamily: (body: FormData, options?: ChangeOptions) => api.post('family/0', body, options),

  updateFamily: (pk: ResourceId, body: FormData, options?: ChangeOptions) =>
    api.put(path`family/${pk}`, body, options),

  /** The owner deletes the home; everyone else leaves it. */
  deleteFamily: (pk: ResourceId, options?: ChangeOptions) =>
    api.delete(path`family/${pk}`, undefined, options),
};
