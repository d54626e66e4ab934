import { api } from '../client';
import type { ApiRequestOptions } from '../response';

const PATH = 'user/google_account';

export const googleAccountApi = {
  getGoogleAccount: (options?: ApiRequestOptions) => api.get(PATH, undefined, options),

  createGoogleAccount: (accessToken: string, options?: ApiRequestOptions) =>
    api.post(PATH, { access_token: accessToken }, options),

  deleteGoogleAccount: (options?: ApiRequestOptions) => api.delete(PATH, undefined, options),
};
