import type { AccessLevel } from '../../model/access';
import type { ResourceId } from '../../model/types';
import { api } from '../client';
import { path } from '../path';
import type { ApiRequestOptions, ChangeOptions } from '../response';

/** What a member may do in each room. */
export const accessApi = {
  getAccessList: (memberPK: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`access/list/${memberPK}`, undefined, options),

  updateAccess: (pk: ResourceId, body: { level: AccessLevel }, options?: ChangeOptions) =>
    api.put(path`access/${pk}`, body, options),
};
