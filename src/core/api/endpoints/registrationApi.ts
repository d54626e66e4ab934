import { firmwareGate } from '../../firmwareGate';
import { isPlainRecord } from '../../model/records';
import type { ResourceId } from '../../model/types';
import { api } from '../client';
import { path } from '../path';
import type { ApiRequestOptions, ApiResponse } from '../response';
import type { OrderBody } from './zoneApi';

export interface RegistrationUpdateBody {
  name: string;
  zone_pk: ResourceId;
  /** Those whose name changed. */
  channels: readonly { index: number; name: string }[];
}

export interface RegistrationCreateBody {
  /** What the new device said of itself, unchanged. */
  module_info: unknown;
  family_pk: ResourceId;
  reg_id: string;
}

/** What the service says of a device also tells whether its firmware must be updated. */
async function getRegistration(pk: ResourceId, options?: ApiRequestOptions): Promise<ApiResponse> {
  const gate = firmwareGate();
  const owner = gate.capture();
  const { revision } = gate.getSnapshot(pk);
  const reply = await api.get(path`registration/${pk}`, undefined, options);
  const isAsked = reply.ok && isPlainRecord(reply.data) && String(reply.data['pk']) === String(pk);
  if (isAsked && !options?.signal?.aborted && gate.owns(owner)) {
    gate.accept(reply.data, { revision });
  }
  return reply;
}

export const registrationApi = {
  getRegistration,

  updateRegistration: (pk: ResourceId, body: RegistrationUpdateBody, options?: ApiRequestOptions) =>
    api.put(path`registration/${pk}`, body, options),

  deleteRegistration: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.delete(path`registration/${pk}`, undefined, options),

  createRegistration: (body: RegistrationCreateBody, options?: ApiRequestOptions) =>
    api.post('registration/0', body, options),

  setOrderRegistration: (zonePK: ResourceId, body: OrderBody, options?: ApiRequestOptions) =>
    api.post(path`registration/order/${zonePK}`, body, options),

  getRegistrationList: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`registration/list/${pk}`, undefined, options),
};
