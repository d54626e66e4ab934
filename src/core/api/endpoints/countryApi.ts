import { api } from '../client';
import type { ApiRequestOptions } from '../response';

export const countryApi = {
  getCountryList: (options?: ApiRequestOptions) => api.get('country/list', undefined, options),
};
