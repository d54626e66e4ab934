import type { ChannelData, Predicate } from './records.ts';

/** True at the step from "does not hold" to "holds". */
export function fires(predicate: Predicate, before: ChannelData, after: ChannelData): boolean {
  const { key, val } = predicate;
  // A doorbell reports events, not states.
  if (key === 'ring_event') return val === true && after.ringing === true && !before.ringing;
  if (key === 'mode_event') return after.mode === val && before.mode !== val;
  return holds(predicate, after) && !holds(predicate, before);
}

function holds(predicate: Predicate, data: ChannelData): boolean {
  if (predicate.datapoint_id !== undefined && !isKnown(predicate, data)) return false;
  const order = compare(data[predicate.key], predicate.val);
  if (order === null) return predicate.op === '!=' && data[predicate.key] !== undefined;
  switch (predicate.op) {
    case '==':
      return order === 0;
    case '!=':
      return order !== 0;
    case '>':
      return order > 0;
    case '>=':
      return order >= 0;
    case '<':
      return order < 0;
    case '<=':
      return order <= 0;
  }
}

/** A gateway's datapoint counts only while it is the one that was chosen, and its value is good. */
function isKnown({ datapoint_id, revision }: Predicate, data: ChannelData): boolean {
  return (
    data.datapoint_id === datapoint_id &&
    data.revision === revision &&
    data.online === true &&
    data.quality === 1 &&
    data.value !== null
  );
}

/** Negative, 0 or positive; null when the two cannot be compared. */
function compare(a: unknown, b: unknown): number | null {
  const [left, right] = [comparable(a, b), comparable(b, a)];
  if (left === null || right === null) return null;
  if ((typeof left === 'string') !== (typeof right === 'string')) return null;
  return left < right ? -1 : left > right ? 1 : 0;
}

function comparable(value: unknown, other: unknown): number | bigint | string | null {
  if (typeof value === 'boolean') return value ? 1 : 0;
  // Clients name an integer beyond 2^53 by its digits.
  if (typeof value === 'string' && typeof other === 'bigint' && /^-?\d+$/.test(value)) {
    return BigInt(value);
  }
  return typeof value === 'number' || typeof value === 'bigint' || typeof value === 'string'
    ? value
    : null;
}
