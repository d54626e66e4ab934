import { useEffect, useState } from 'react';
import { productApi } from '../../core/api/endpoints/productApi';
import { useApiResource } from '../../core/api/useApiResource';
import { isList, isPlainRecord, sameID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import { readCategories, readProductDetail, readProducts } from './catalogueRecords';
import { keptCategories, keptDetails, keptProducts } from './keptCatalogue';

const never = () => false;

export function useCategories() {
  const reading = useApiResource(productApi.getCategoryList, { validate: isList });
  const { data, request } = reading;
  const entries = data && readCategories(data);
  useEffect(() => void request(), [request]);
  useEffect(() => keptCategories.keep(entries ?? []), [entries]);
  return { reading, entries, request };
}

export function useProducts(categoryPK: ResourceId) {
  const reading = useApiResource(productApi.getProductList, { validate: isList });
  const { data, request } = reading;
  const entries = data && readProducts(data);
  useEffect(() => void request(categoryPK), [request, categoryPK]);
  useEffect(() => keptProducts.keep(entries ?? []), [entries]);
  return { reading, entries, request: () => request(categoryPK) };
}

/** Known from the list that led here; undefined after a reload of the page. */
export function useCategoryName(categoryPK: ResourceId): string | undefined {
  const [kept] = useState(() => keptCategories.find(categoryPK));
  const { data, request } = useApiResource(productApi.getCategoryList, { validate: isList });
  useEffect(() => {
    if (!kept) void request();
  }, [kept, request]);
  const category = kept ?? readCategories(data ?? []).find(({ pk }) => sameID(pk, categoryPK));
  return category?.name;
}

/**
 * A product with all that the catalogue says of it. What was read before stands at once, also where
 * there is no internet: on the network of a new device.
 */
export function useProductDetail(productPK: ResourceId) {
  const [kept] = useState(() => keptDetails.find(productPK));
  const reading = useApiResource(productApi.getProductDetail, {
    validate: isPlainRecord,
    isEmpty: never,
  });
  const { data, request } = reading;
  const latest = data && readProductDetail(productPK, data);
  useEffect(() => void request(productPK), [request, productPK]);
  useEffect(() => keptDetails.keep(latest ? [latest] : []), [latest]);
  return { product: latest ?? kept, reading };
}
