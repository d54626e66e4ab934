import type { Cloud } from '../cloud.ts';
import type { ChannelData, Installed } from '../records.ts';
import { kindOf } from './kinds.ts';
import type { ChannelKind, KeyRule } from './kinds.ts';
import { writeAndReport } from './reports.ts';

export interface Command {
  index: unknown;
  data: ChannelData;
  /** The sender may also change what only managers may. */
  manages: boolean;
}

/** Carries a command out, or answers why it has no effect. */
export function takeCommand(cloud: Cloud, installed: Installed, command: Command): string | void {
  if (!installed.online) return 'offline';
  const channel = installed.channels.find(({ index }) => index === command.index);
  const kind = channel && kindOf(installed.product.uiType).channels[channel.index];
  if (!kind) return 'no such channel';
  const accepted = accept(kind, command);
  if (typeof accepted === 'string') return accepted;
  writeAndReport(cloud, installed, channel, accepted);
}

/** The known keys of the command; all of them or, with one wrong, the reason against all. */
function accept({ accepts, together }: ChannelKind, { data, manages }: Command) {
  const sent = Object.entries(data).filter(([key]) => Object.hasOwn(accepts, key));
  if (sent.length === 0) return 'no known key';
  if (together && sent.length < Object.keys(accepts).length) return 'incomplete';
  for (const [key, value] of sent) {
    const rule = accepts[key]!;
    if (!fits(rule, value)) return `${key} out of range`;
    if (rule.manage && !manages) return `${key} not allowed`;
  }
  return Object.fromEntries(sent);
}

function fits({ low, high, flag }: KeyRule, value: unknown): boolean {
  if (typeof value === 'boolean') return flag === true;
  return typeof value === 'number' && Number.isInteger(value) && value >= low && value <= high;
}
