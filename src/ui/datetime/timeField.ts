/** A field for an hour or a minute, which may hold half a number while someone types. */
export interface TimeField {
  /** ASCII digits, as they stand in the field. */
  text: string;
  /** The number that the field last agreed with. */
  value: number;
}

export const settledField = (value: number): TimeField => ({
  text: String(value).padStart(2, '0'),
  value,
});

/** Takes typed digits. An impossible number leaves the time as it was. */
export function typeInto(field: TimeField, digits: string, highest: number): TimeField {
  return { text: digits, value: isTimeNumber(digits, highest) ? Number(digits) : field.value };
}

export function isTimeNumber(digits: string, highest: number): boolean {
  return digits !== '' && Number(digits) <= highest;
}

/**
 * What the field shows when the time has `value`. Nobody rewrites it under the fingers of someone
 * who types; otherwise it follows the time, also when a minute carried into the hour.
 */
export function shownField(field: TimeField, value: number, focused: boolean): TimeField {
  return focused || field.value === value ? field : settledField(value);
}
