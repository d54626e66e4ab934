import { liveHome } from '../../family/liveHome';
import { sameID } from '../../model/records';
import type { Registration, ResourceId } from '../../model/types';
import { isValidRegistration } from '../../model/validate';
import { api, inTurn } from '../client';
import { deleteAt, overwrite, type Overwrite, readAs } from '../lostReply';
import { path } from '../path';
import { type Move, type OrderBody, reorder } from '../reorder';
import type { ApiRequestOptions, ApiResponse, ChangeOptions } from '../response';
import { tellHome } from '../tellHome';
import { familyApi } from './familyApi';

export interface RegistrationUpdateBody {
  name: string;
  zone_pk: ResourceId;
  /** The channels whose name changed. */
  channels?: readonly { index: number; name: string }[];
}

export interface RegistrationCreateBody {
  /** What the new device said of itself, unchanged. */
  module_info: unknown;
  family_pk: ResourceId;
  reg_id: string;
}

/** Whatever the service answers about a device reaches the live home, whoever asked. */
async function tellOfDevice(ask: () => Promise<ApiResponse>): Promise<ApiResponse> {
  const askedAt = liveHome.moment();
  const reply = await ask();
  if (reply.ok) liveHome.takeReply(reply.data, askedAt);
  return reply;
}

export const registrationApi = {
  getRegistration: (pk: ResourceId, options?: ApiRequestOptions) =>
    tellOfDevice(() => api.get(path`registration/${pk}`, undefined, options)),

  updateRegistration(
    this: void,
    pk: ResourceId,
    change: Overwrite<Registration, RegistrationUpdateBody>,
    options?: ChangeOptions,
  ) {
    const address = path`registration/${pk}`;
    return inTurn(address, (calls) => {
      const read = () =>
        readAs(
          tellOfDevice(() => calls.get(address, undefined, options)),
          isValidRegistration,
        );
      const write = (body: RegistrationUpdateBody) =>
        tellOfDevice(() => calls.put(address, body, options));
      return overwrite({ read, write }, change);
    });
  },

  /** The signal is for whoever has just added the device, and asks again until it is gone. */
  deleteRegistration: (pk: ResourceId, options?: ApiRequestOptions) =>
    tellHome(deleteAt(path`registration/${pk}`, options), () => liveHome.remove(pk)),

  createRegistration: (body: RegistrationCreateBody, options?: ApiRequestOptions) =>
    tellOfDevice(() => api.post('registration/0', body, options)),

  setOrderRegistration(
    this: void,
    { homePK, zonePK }: { homePK: ResourceId; zonePK: ResourceId },
    move: Move,
    options?: ChangeOptions,
  ) {
    const address = path`registration/order/${zonePK}`;
    return inTurn(address, (calls) => {
      const read = async () => {
        const home = await familyApi.getFamilyDeep(homePK, { ...options, aside: true });
        if (!home.ok) return home;
        const zone = home.data.zones.find(({ pk }) => sameID(pk, zonePK));
        return { ...home, data: zone?.registrations ?? [] };
      };
      const send = (body: OrderBody) => calls.post(address, body, options);
      return reorder({ read, send }, move);
    });
  },

  getRegistrationList: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`registration/list/${pk}`, undefined, options),
};
