import { api } from '../client';
import { path } from '../path';
import type { ApiRequestOptions } from '../response';

export const companyApi = {
  getCompanyDetail: (brand: string, options?: ApiRequestOptions) =>
    api.get(path`company/detail/${brand}`, undefined, options),
};
