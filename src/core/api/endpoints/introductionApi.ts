import { toBackendAppVersion } from '../../config/appVersion';
import { api } from '../client';
import type { ApiRequestOptions } from '../response';

export const introductionApi = {
  getIntroductionList: (version: string, options?: ApiRequestOptions) =>
    api.post('introduction/list', { version: toBackendAppVersion(version) }, options),
};
