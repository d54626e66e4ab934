import { brandKey } from '../../config/runtimeConfig';
import type { ResourceId } from '../../model/types';
import { api } from '../client';
import { path } from '../path';
import type { ApiRequestOptions } from '../response';

export const productApi = {
  getCategoryList: (options?: ApiRequestOptions) =>
    api.get(path`category/list/${brandKey()}`, undefined, options),

  getProductList: (categoryPK: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`product/list/${brandKey()}/${categoryPK}`, undefined, options),

  getProductDetail: (pk: ResourceId, options?: ApiRequestOptions) =>
    api.get(path`product/detail/${pk}`, undefined, options),
};
