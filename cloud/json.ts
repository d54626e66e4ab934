/** The object as a record, or null for anything else that JSON can hold. */
export function asRecord(value: unknown): Record<string, unknown> | null {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
    ? (value as Record<string, unknown>)
    : null;
}

/** Reads JSON; whole numbers that a double would round arrive as bigint. Throws on malformed text. */
export function readJson(text: string): unknown {
  return JSON.parse(text, (_key, value, context?: { source?: string }) => {
    const digits = context?.source;
    return typeof value === 'number' && !Number.isSafeInteger(value) && digits && isWhole(digits)
      ? BigInt(digits)
      : value;
  });
}

/** Writes JSON; a bigint becomes a bare integer with every digit. */
export function writeJson(value: unknown): string {
  return JSON.stringify(value, (_key, item) =>
    typeof item === 'bigint' ? JSON.rawJSON(item.toString()) : item,
  );
}

function isWhole(digits: string): boolean {
  return /^-?\d+$/.test(digits);
}
