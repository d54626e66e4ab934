import { liveHome } from '../../family/liveHome';
import type { ResourceId } from '../../model/types';
import { api } from '../client';
import { path } from '../path';
import type { ApiRequestOptions, ApiResponse } from '../response';
import type { OrderBody } from './zoneApi';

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

export const registrationApi = {
  getRegistration: (pk: ResourceId, options?: ApiRequestOptions) =>
    tellHome(() => api.get(path`registration/${pk}`, undefined, options)),

  updateRegistration: (pk: ResourceId, body: RegistrationUpdateBody, options?: ApiRequestOptions) =>
    tellHome(() => api.put(path`registration/${pk}`, body, options)),

  deleteRegistration: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.delete(path`registration/${pk}`, undefined, options).then((reply) => {
      if (reply.ok) liveHome.remove(pk);
      return reply;
    }),

  createRegistration: (body: RegistrationCreateBody, options?: ApiRequestOptions) =>
    tellHome(() => api.post('registration/0', body, options)),

  setOrderRegistration: (zonePK: ResourceId, body: OrderBody, options?: ApiRequestOptions) =>
    api.post(path`registration/order/${zonePK}`, body, options),

  getRegistrationList: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`registration/list/${pk}`, undefined, options),
};
