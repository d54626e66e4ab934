import { toAsciiDigits } from '../../../../i18n/digits';
import type { ModbusDatapoint } from './datapoint';
import { isIntegerText, isLongInteger, isText } from './format';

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
  // As a number it would change its last digits.
  if (isLongInteger(text)) return text;
  const number = DECIMAL.test(text) ? Number(text) : NaN;
  return Number.isFinite(number) ? number : null;
}
