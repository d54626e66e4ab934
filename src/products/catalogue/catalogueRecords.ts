import * as v from 'valibot';
import { isResourceID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';

const id = v.custom<ResourceId>(isResourceID);
/** What the catalogue does not say is an empty text. */
const text = v.fallback(v.pipe(v.string(), v.trim()), '');
/** The address of a page to embed, which must not be a script. */
const video = v.fallback(v.pipe(v.string(), v.trim(), v.regex(/^https?:\/\//i)), '');

const category = v.object({ pk: id, name: text, category_pic: text });
const summary = v.object({ pk: id, name: text, product_pic: text });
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

/** Leaves out what has no id and what stands there twice: the others are still shown. */
function readEntries<Entry extends { pk: ResourceId }>(
  list: readonly unknown[],
  schema: v.GenericSchema<unknown, Entry>,
): Entry[] {
  const entries = new Map<string, Entry>();
  for (const item of list) {
    const { success, output } = v.safeParse(schema, item);
    if (success && !entries.has(String(output.pk))) entries.set(String(output.pk), output);
  }
  return [...entries.values()];
}

export const readCategories = (list: readonly unknown[]) => readEntries(list, category);
export const readProducts = (list: readonly unknown[]) => readEntries(list, summary);

/** The id is the one that was asked for. */
export const readProductDetail = (pk: ResourceId, record: object): ProductDetailRecord =>
  v.parse(detail, { ...record, pk });
