import type { ResourceId } from '../../core/model/types';
import type { ProductCategory, ProductDetailRecord, ProductSummary } from './catalogueRecords';

/** What was read since the app started: the next screen opens with it. */
function createKept<Entry extends { pk: ResourceId }>() {
  const entries = new Map<string, Entry>();
  return {
    find: (pk: ResourceId): Entry | null => entries.get(String(pk)) ?? null,
    keep: (read: readonly Entry[]) => read.forEach((entry) => entries.set(String(entry.pk), entry)),
  };
}

export const keptCategories = createKept<ProductCategory>();
export const keptProducts = createKept<ProductSummary>();
export const keptDetails = createKept<ProductDetailRecord>();
