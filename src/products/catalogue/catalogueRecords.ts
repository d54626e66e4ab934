import * as v from 'valibot';
import { fittingEntries, resourceID } from '../../core/model/schemas';
import type { ResourceId } from '../../core/model/types';

/** What the catalogue does not say is an empty text. */
const text = v.fallback(v.pipe(v.string(), v.trim()), '');
/** The address of a page to embed, which must not be a script. */
const video = v.fallback(v.pipe(v.string(), v.trim(), v.regex(/^https?:\/\//i)), '');

const category = v.object({ pk: resourceID, name: text, category_pic: text });
const summary = v.object({ pk: resourceID, name: text, product_pic: text });
const firmware = v.object({
  /** Where the device answers on its own network. */
  local_url: text,
  /** How the name of that network begins. */
  ssid_prefix: text,
});
const detail = v.object({
  ...summary.entries,
  description_text_1: text,
  description_text_2: text,
  description_video_1: video,
  description_video_2: video,
  tutorial_text_1: text,
  tutorial_text_2: text,
  tutorial_video_1: video,
  tutorial_video_2: video,
  /** How to bring the device into its set-up mode: a picture and two texts. */
  registration_file_1: text,
  registration_text_1: text,
  registration_text_2: text,
  firmware: v.fallback(firmware, { local_url: '', ssid_prefix: '' }),
});

export type ProductCategory = v.InferOutput<typeof category>;
export type ProductSummary = v.InferOutput<typeof summary>;
export type ProductDetailRecord = v.InferOutput<typeof detail>;

/** The valid entries of a list. One that stands there twice is shown once. */
function readEntries<Entry extends { pk: ResourceId }>(
  list: readonly unknown[],
  schema: v.GenericSchema<unknown, Entry>,
): Entry[] {
  const entries = new Map<string, Entry>();
  for (const entry of fittingEntries(list, schema)) {
    if (!entries.has(String(entry.pk))) entries.set(String(entry.pk), entry);
  }
  return [...entries.values()];
}

export const readCategories = (list: readonly unknown[]) => readEntries(list, category);
export const readProducts = (list: readonly unknown[]) => readEntries(list, summary);

/** The id is the one that was asked for. */
export const readProductDetail = (pk: ResourceId, record: object): ProductDetailRecord =>
  v.parse(detail, { ...record, pk });
