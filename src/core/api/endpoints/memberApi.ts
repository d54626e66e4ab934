import { isPlainRecord } from '../../model/records';
import type { ResourceId } from '../../model/types';
import { addTo } from '../additions';
import { api, inTurn } from '../client';
import { deleteAt, readAs, unlessDone } from '../lostReply';
import { path } from '../path';
import type { ApiRequestOptions, ChangeOptions } from '../response';

const hasMembers = (data: unknown): data is { members: unknown[] } =>
  isPlainRecord(data) && Array.isArray(data['members']);

export const memberApi = {
  getMemberList: (familyPK: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`member/list/${familyPK}`, undefined, options),

  getMember: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`member/${pk}`, undefined, options),

  /** `user_id` is what the new member's QR code holds. */
  createMember(
    this: void,
    familyPK: ResourceId,
    body: { user_id: string },
    options?: ChangeOptions,
  ) {
    const address = path`member/${familyPK}`;
    return inTurn(`new/${address}`, (calls) => {
      const list = async () => {
        const reply = await readAs(
          calls.get(path`member/list/${familyPK}`, undefined, options),
          hasMembers,
        );
        return reply.ok ? { ...reply, data: reply.data.members } : reply;
      };
      // The list does not say whose code it was, but only the owner adds people, one at a time.
      return addTo({ list, send: () => calls.post(address, body, options) }, () => true);
    });
  },

  updateMember(this: void, pk: ResourceId, body: { is_admin: boolean }, options?: ChangeOptions) {
    const address = path`member/${pk}`;
    return inTurn(address, async (calls) =>
      unlessDone(
        await calls.put(address, body, options),
        () => calls.get(address, undefined, options),
        ({ data }) => (isPlainRecord(data) && data.is_admin === body.is_admin ? data : undefined),
      ),
    );
  },

  deleteMember: (pk: ResourceId, options?: ChangeOptions) => deleteAt(path`member/${pk}`, options),
};
