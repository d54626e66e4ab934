import { api } from '../client';
import type { ApiRequestOptions, ChangeOptions } from '../response';

const PATH = 'user/google_account';

export const googleAccountApi = {
  getGoogleAccount: (options?: ApiRequestOptions) => api.get(PATH, undefined, options),

  createGoogleAccount: (accessToken: string, options?: ChangeOptions) =>
    api.post(PATH, { access_token: accessToken }, options),

  deleteGoogleAccount: (options?: ChangeOptions) => api.delete(PATH, undefined, options),
};
