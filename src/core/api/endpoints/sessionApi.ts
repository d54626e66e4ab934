import type { ResourceId } from '../../model/types';
import { api } from '../client';
import { path } from '../path';
import type { ApiRequestOptions, ChangeOptions } from '../response';

export const sessionApi = {
  getSessionList: (options?: ApiRequestOptions) => api.get('session/list', undefined, options),

  deleteSession: (pk: ResourceId, options?: ChangeOptions) =>
    api.delete(path`session/${pk}`, undefined, options),
};
