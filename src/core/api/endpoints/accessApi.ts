import type { AccessLevel } from '../../model/access';
import { sameID } from '../../model/records';
import type { ResourceId } from '../../model/types';
import { api } from '../client';
import { readAs, unlessDone } from '../lostReply';
import { path } from '../path';
import type { ApiRequestOptions, ChangeOptions } from '../response';

/** What a member may do in each room. */
export const accessApi = {
  getAccessList: (memberPK: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`access/list/${memberPK}`, undefined, options),

  /** `memberPK` is whose access it is: by it a lost reply is looked up. */
  updateAccess: async (
    memberPK: ResourceId,
    pk: ResourceId,
    body: { level: AccessLevel },
    options?: ChangeOptions,
  ) =>
    unlessDone(
      await api.put(path`access/${pk}`, body, options),
      () => readAs(accessApi.getAccessList(memberPK, options), Array.isArray),
      (now) =>
        now.ok ? now.data.find((it) => sameID(it?.pk, pk) && it.level === body.level) : undefined,
    ),
};
