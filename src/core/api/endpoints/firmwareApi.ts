import type { ResourceId } from '../../model/types';
import { api } from '../client';
import { path } from '../path';
import type { ApiRequestOptions } from '../response';

export const firmwareApi = {
  checkFirmware: (registrationPK: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`firmware/update/${registrationPK}`, undefined, options),
};
