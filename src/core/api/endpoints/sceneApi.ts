import type { ResourceId } from '../../model/types';
import { api } from '../client';
import { path } from '../path';
import type { ApiRequestOptions, ChangeOptions } from '../response';

export const sceneApi = {
  /** The page may be left out, with the options in its place. */
  getSceneList(
    familyPK: ResourceId,
    page?: number | ApiRequestOptions,
    options?: ApiRequestOptions,
  ) {
    const [number, rest] = typeof page === 'number' ? [page, options] : [1, page ?? options];
    return api.get(path`v1/scene/list/${familyPK}?page=${number}`, undefined, rest);
  },

  getScene: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`v1/scene/${pk}`, undefined, options),

  createScene: (body: object, options?: ChangeOptions) =>
    api.post('v1/scene/create', body, options),

  updateScene: (pk: ResourceId, body: object, options?: ChangeOptions) =>
    api.put(path`v1/scene/${pk}/update`, body, options),

  toggleScene: (pk: ResourceId, active: boolean, options?: ChangeOptions) =>
    api.post(path`v1/scene/${pk}/toggle`, { active }, options),

  /** The one scene path of the service without a version. */
  deleteScene: (pk: ResourceId, options?: ChangeOptions) =>
    api.delete(path`scene/${pk}`, undefined, options),
};
