import type { ResourceId } from '../../model/types';
import { api } from '../client';
import { path } from '../path';
import type { ApiRequestOptions, ChangeOptions } from '../response';

/** Moves the entry at `item` to `index`, both counted from 0 among what the user sees. */
export interface OrderBody {
  item: number;
  index: number;
}

export const zoneApi = {
  getZone: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`zone/${pk}`, undefined, options),

  updateZone: (pk: ResourceId, body: FormData, options?: ChangeOptions) =>
    api.put(path`zone/${pk}`, body, options),

  deleteZone: (pk: ResourceId, options?: ChangeOptions) =>
    api.delete(path`zone/${pk}`, undefined, options),

  getZoneList: (familyPK: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`zone/list/${familyPK}`, undefined, options),

  createZone: (familyPK: ResourceId, body: FormData, options?: ChangeOptions) =>
    api.post(path`zone/${familyPK}`, body, options),

  setOrderZone: (familyPK: ResourceId, body: OrderBody, options?: ChangeOptions) =>
    api.post(path`zone/order/${familyPK}`, body, options),
};
