import { liveHome } from '../../family/liveHome';
import { sameID } from '../../model/records';
import type { Registration, ResourceId } from '../../model/types';
import { isValidRegistration } from '../../model/validate';
import { api, inTurn } from '../client';
import { unlessDone } from '../lostReply';
import { FORBIDDEN } from '../http';
import { path } from '../path';
import { type Move, type OrderBody, reorder } from '../reorder';
import type { ApiRequestOptions, ApiResponse, ChangeOptions } from '../response';
import { familyApi } from './familyApi';

export interface RegistrationUpdateBody {
  name: string;
  zone_pk: ResourceId;
  /** Those whose name changed. */
  channels?: readonly { index: number; name: string }[];
}

export interface RegistrationCreateBody {
  /** What the new device said of itself, unchanged. */
  module_info: unknown;
  family_pk: ResourceId;
  reg_id: string;
}

/** Whatever the service answers about a device reaches the live home, whoever asked. */
async function tellHome(ask: () => Promise<ApiResponse>): Promise<ApiResponse> {
  const askedAt = liveHome.ask();
  const reply = await ask();
  if (reply.ok) liveHome.takeReply(reply.data, askedAt);
  return reply;
}

/** Whether the device is as the body wanted it. */
function shows({ name, zone, device }: Registration, body: RegistrationUpdateBody): boolean {
  const channels = Object.values(device.channels);
  return (
    name === body.name &&
    sameID(zone?.pk, body.zone_pk) &&
    (body.channels ?? []).every((wanted) =>
      channels.some((channel) => channel.index === wanted.index && channel.name === wanted.name),
    )
  );
}

export const registrationApi = {
  getRegistration: (pk: ResourceId, options?: ApiRequestOptions) =>
    tellHome(() => api.get(path`registration/${pk}`, undefined, options)),

  /**
   * The service wants the whole record. `bodyOver` gets it as it is now, since others may have changed
   * it meanwhile; it returns null when the change is not allowed any more.
   */
  updateRegistration(
    this: void,
    pk: ResourceId,
    bodyOver: (now: Registration) => RegistrationUpdateBody | null,
    options?: ChangeOptions,
  ) {
    const address = path`registration/${pk}`;
    return inTurn(address, async (calls) => {
      const read = () => tellHome(() => calls.get(address, undefined, options));
      const now = await read();
      if (!now.ok) return now;
      const body = isValidRegistration(now.data) ? bodyOver(now.data) : null;
      if (!body) return FORBIDDEN;
      const reply = await tellHome(() => calls.put(address, body, options));
      return unlessDone(reply, read, ({ data }) => isValidRegistration(data) && shows(data, body));
    });
  },

  /** The signal is for whoever has just added the device, and asks again until it is gone. */
  deleteRegistration: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.delete(path`registration/${pk}`, undefined, options).then((reply) => {
      if (reply.ok) liveHome.remove(pk);
      return reply;
    }),

  createRegistration: (body: RegistrationCreateBody, options?: ApiRequestOptions) =>
    tellHome(() => api.post('registration/0', body, options)),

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
