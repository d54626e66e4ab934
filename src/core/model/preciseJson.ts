const LONG_DIGITS = /\d{16}/;
const LONG_INTEGER = /(?<![\w.+-])-?[1-9]\d{15,}(?![\d.eE])/g;

/**
 * Reads JSON without rounding: an integer beyond 2^53 − 1 arrives as the text of its digits.
 * What is no text is handed back as it is.
 */
export function parsePreciseJson(input: unknown): unknown {
  if (typeof input !== 'string') return input;
  const parsed: unknown = JSON.parse(LONG_DIGITS.test(input) ? quoteLongIntegers(input) : input);
  return parsed;
}

/** Hops from text value to text value and rewrites only what lies between them. */
function quoteLongIntegers(json: string): string {
  let result = '';
  let copied = 0;
  let at = 0;
  while (at < json.length) {
    const quote = json.indexOf('"', at);
    const end = quote < 0 ? json.length : quote;
    const between = end - at > 15 ? json.slice(at, end) : '';
    if (LONG_DIGITS.test(between)) {
      result += json.slice(copied, at) + between.replace(LONG_INTEGER, quoteUnlessSafe);
      copied = end;
    }
    if (quote < 0) break;
    at = afterText(json, quote);
  }
  return result + json.slice(copied);
}

function quoteUnlessSafe(digits: string): string {
  return Number.isSafeInteger(Number(digits)) ? digits : `"${digits}"`;
}

function afterText(json: string, openingQuote: number): number {
  let quote = openingQuote;
  do {
    quote = json.indexOf('"', quote + 1);
    if (quote < 0) return json.length;
  } while (isEscaped(json, quote));
  return quote + 1;
}

function isEscaped(json: string, quote: number): boolean {
  let backslashes = 0;
  while (json[quote - 1 - backslashes] === '\\') backslashes += 1;
  return backslashes % 2 === 1;
}
