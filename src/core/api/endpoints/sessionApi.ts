import { sameID } from '../../model/records';
import type { ResourceId } from '../../model/types';
import { api } from '../client';
import { readAs, unlessDone } from '../lostReply';
import { path } from '../path';
import type { ApiRequestOptions, ChangeOptions } from '../response';

export const sessionApi = {
  getSessionList: (options?: ApiRequestOptions) => api.get('session/list', undefined, options),

  deleteSession: async (pk: ResourceId, options?: ChangeOptions) =>
    unlessDone(
      await api.delete(path`session/${pk}`, undefined, options),
      () => readAs(sessionApi.getSessionList(options), Array.isArray),
      (now) => (now.ok && !now.data.some((session) => sameID(session?.pk, pk)) ? {} : undefined),
    ),
};
