import type { ResourceId } from '../../model/types';
import { api } from '../client';
import { path } from '../path';
import type { ApiRequestOptions, ChangeOptions } from '../response';

export const memberApi = {
  getMemberList: (familyPK: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`member/list/${familyPK}`, undefined, options),

  getMember: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`member/${pk}`, undefined, options),

  /** `user_id` is what the new member's QR code holds. */
  createMember: (familyPK: ResourceId, body: { user_id: string }, options?: ChangeOptions) =>
    api.post(path`member/${familyPK}`, body, options),

  updateMember: (pk: ResourceId, body: { is_admin: boolean }, options?: ChangeOptions) =>
    api.put(path`member/${pk}`, body, options),

  deleteMember: (pk: ResourceId, options?: ChangeOptions) =>
    api.delete(path`member/${pk}`, undefined, options),
};
