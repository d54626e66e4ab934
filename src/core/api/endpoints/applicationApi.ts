import { api } from '../client';
import { path } from '../path';
import type { ApiRequestOptions } from '../response';

export const applicationApi = {
  getLatestApp: (platform: string, options?: ApiRequestOptions) =>
    api.get(path`application/latest/${platform}`, undefined, options),
};
