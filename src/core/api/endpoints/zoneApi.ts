import type { ResourceId } from '../../model/types';
import { api, inTurn } from '../client';
import { path } from '../path';
import { type Move, type OrderBody, reorder } from '../reorder';
import type { ApiRequestOptions, ChangeOptions } from '../response';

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

  setOrderZone(this: void, familyPK: ResourceId, move: Move, options?: ChangeOptions) {
    const address = path`zone/order/${familyPK}`;
    return inTurn(address, (calls) => {
      const read = () => calls.get(path`zone/list/${familyPK}`, undefined, options);
      const send = (body: OrderBody) => calls.post(address, body, options);
      return reorder({ read, send }, move);
    });
  },
};
