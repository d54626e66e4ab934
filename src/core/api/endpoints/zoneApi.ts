import { liveHome } from '../../family/liveHome';
import { isPlainRecord } from '../../model/records';
import type { ResourceId } from '../../model/types';
import { addNamed } from '../additions';
import { api, inTurn } from '../client';
import { deleteAt, readAs, unlessDone } from '../lostReply';
import { path } from '../path';
import { type Move, type OrderBody, reorder } from '../reorder';
import type { ApiRequestOptions, ChangeOptions } from '../response';
import { tellHome } from '../tellHome';

function formWith(name: string): FormData {
  const form = new FormData();
  form.append('name', name);
  return form;
}

export const zoneApi = {
  getZone: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`zone/${pk}`, undefined, options),

  updateZone(this: void, pk: ResourceId, name: string, options?: ChangeOptions) {
    const address = path`zone/${pk}`;
    const change = inTurn(address, async (calls) =>
      unlessDone(
        await calls.put(address, formWith(name), options),
        () => calls.get(address, undefined, options),
        ({ data }) => (isPlainRecord(data) && data.name === name ? data : undefined),
      ),
    );
    return tellHome(change, liveHome.takeRoom);
  },

  deleteZone: (pk: ResourceId, options?: ChangeOptions) =>
    tellHome(deleteAt(path`zone/${pk}`, options), () => liveHome.removeRoom(pk)),

  getZoneList: (familyPK: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`zone/list/${familyPK}`, undefined, options),

  /** `firstName` is what the same form sent at first, if nobody has answered that. */
  createZone(
    this: void,
    familyPK: ResourceId,
    name: string,
    firstName = name,
    options?: ChangeOptions,
  ) {
    const address = path`zone/${familyPK}`;
    const reply = inTurn(`new/${address}`, (calls) => {
      const list = () =>
        readAs(calls.get(path`zone/list/${familyPK}`, undefined, options), Array.isArray);
      const send = () => calls.post(address, formWith(name), options);
      const change = (pk: ResourceId) => zoneApi.updateZone(pk, name, options);
      return addNamed({ path: address, name, firstName }, { list, send, change });
    });
    return tellHome(reply, (zone) => liveHome.takeRoom(zone, familyPK));
  },

  setOrderZone(this: void, familyPK: ResourceId, move: Move, options?: ChangeOptions) {
    const address = path`zone/order/${familyPK}`;
    return inTurn(address, (calls) => {
      const read = () => calls.get(path`zone/list/${familyPK}`, undefined, options);
      const send = (body: OrderBody) => calls.post(address, body, options);
      return reorder({ read, send }, move);
    });
  },
};
