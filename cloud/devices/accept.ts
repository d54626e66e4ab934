import type { ChannelData } from '../records.ts';
import type { ChannelKind, KeyRule } from './kinds.ts';

export interface Command {
  data: ChannelData;
  /** The sender may also change what only managers may. */
  manages: boolean;
}

/** The known keys of a command, all of them; with one wrong, the reason against all. */
export function accept(
  { accepts, needs = [] }: Pick<ChannelKind, 'accepts' | 'needs'>,
  { data, manages }: Command,
): ChannelData | string {
  const sent = Object.entries(data).filter(([key]) => Object.hasOwn(accepts, key));
  if (sent.length === 0) return 'no known key';
  const absent = needs.find((key) => !Object.hasOwn(data, key));
  if (absent) return `${absent} missing`;
  for (const [key, value] of sent) {
    const rule = accepts[key]!;
    if (!fits(rule, value)) return `${key} out of range`;
    if (!manages && Number(value) >= (rule.managedFrom ?? Infinity)) return `${key} not allowed`;
  }
  return Object.fromEntries(sent);
}

function fits({ low, high, flag }: KeyRule, value: unknown): boolean {
  if (typeof value === 'boolean') return flag === true;
  return typeof value === 'number' && Number.isInteger(value) && value >= low && value <= high;
}
