import { toAsciiDigits } from '../../../../i18n/digits';
import { normalizeModbusGatewayWriteValue } from './command';
import type { DatapointValue, ModbusDatapoint } from './datapoint';
import { isFiniteNumber, isIntegerText, isLongInteger, isText } from './format';

/** Fraction digits in which a step is counted. */
const MOST_DIGITS = 12;
const DECIMAL = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i;

/** A number as people type it, with the digits and signs that `Number` reads. */
export function normalizeGatewayNumberText(text: string | number | null | undefined): string {
  return toAsciiDigits(String(text ?? ''))
    .replaceAll('٫', '.')
    .replaceAll('\u2212', '-')
    .trim();
}

/** What a draft stands for. Null when it stands for no value that the datapoint could take. */
export function parseGatewayDraft(
  { widget, value }: Pick<ModbusDatapoint, 'widget' | 'value'>,
  draft: string | number,
): string | number | null {
  if (widget === 'text') return String(draft);
  const text = normalizeGatewayNumberText(draft);
  if (isText(value)) return isIntegerText(value) && isIntegerText(text) ? text : null;
  // A long integer stays a text: as a number it would change its last digits.
  if (isLongInteger(text)) return text;
  const number = DECIMAL.test(text) ? Number(text) : NaN;
  return Number.isFinite(number) ? number : null;
}

/** Fraction digits that a value can have, whatever a float makes of it. */
function digitsOf({ step = 1, decimals }: Pick<ModbusDatapoint, 'step' | 'decimals'>): number {
  const [, stepDigits = ''] = step.toFixed(MOST_DIGITS).replace(/0+$/, '').split('.');
  return Math.max(decimals, stepDigits.length);
}

/** The reported value as editing begins with it: 21.3, not 21.299999237060547. */
export const valueToEdit = (point: ModbusDatapoint): DatapointValue | null =>
  isFiniteNumber(point.value) ? Number(point.value.toFixed(digitsOf(point))) : point.value;

type Stepped = Pick<ModbusDatapoint, 'step' | 'decimals' | 'minimum' | 'maximum'>;

/** One step up or down. Null beyond a bound: the value is never bent to it. */
export function stepDraft(point: Stepped, from: number, direction: 1 | -1): number | null {
  const { step = 1, minimum, maximum } = point;
  const next = Number((from + direction * step).toFixed(digitsOf(point)));
  const isBeyond =
    (minimum !== undefined && next < minimum) || (maximum !== undefined && next > maximum);
  return isBeyond ? null : next;
}

/** The value that a draft writes; undefined when the datapoint does not take it. */
export function readDraft(point: ModbusDatapoint, draft: string): DatapointValue | undefined {
  const value = parseGatewayDraft(point, draft);
  try {
    return value === null ? undefined : normalizeModbusGatewayWriteValue(point, value);
  } catch {
    return undefined;
  }
}
