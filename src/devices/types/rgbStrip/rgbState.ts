import type { PlainRecord } from '../../../core/model/types';
import type { PickedColor } from '../../../ui/color/ColorPicker';
import { readFlag, readNumber } from '../../tiles/deviceMetric';

/** What a light strip shows; null where it has not told. */
export interface RgbState {
  value: 0 | 1 | null;
  red: number | null;
  green: number | null;
  blue: number | null;
  /** Percent. */
  brightness: number | null;
}

export function normalizeRgbData(data: PlainRecord): RgbState {
  const read = (key: string, highest: number) => {
    const number = readNumber(data[key]);
    return number === null ? null : Math.round(Math.min(highest, Math.max(0, number)));
  };
  const isKnown = readNumber(data['value']) !== null;
  return {
    value: isKnown ? (readFlag(data['value']) ? 1 : 0) : null,
    red: read('red', 255),
    green: read('green', 255),
    blue: read('blue', 255),
    brightness: read('brightness', 100),
  };
}

/** The colour alone; null unless all of it is known. */
export function colorOf({ red, green, blue, brightness }: RgbState): PickedColor | null {
  if (red === null || green === null || blue === null || brightness === null) return null;
  return { red, green, blue, opacity: brightness };
}

/**
 * What a picked colour changes: compared with the record as it was reported, which may lie outside
 * the range that the picker shows. Null when it changes nothing.
 */
export function changedRgbFields(
  { red, green, blue, opacity }: PickedColor,
  data: PlainRecord,
): PlainRecord | null {
  const picked = Object.entries({ red, green, blue, brightness: opacity });
  const changed = picked.filter(([key, value]) => data[key] !== value);
  return changed.length > 0 ? Object.fromEntries(changed) : null;
}
