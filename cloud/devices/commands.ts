import type { Cloud } from '../cloud.ts';
import type { Channel, Installed } from '../records.ts';
import type { Command } from './accept.ts';
import { takeCurtainGroupCommand } from './curtainGroup.ts';
import { takeDoorbellCommand } from './doorbell.ts';
import { takeGatewayCommand } from './gateway.ts';
import { takeSimpleCommand } from './simple.ts';

/** Answers why the command has no effect, if it has none. */
type Taker = (
  cloud: Cloud,
  installed: Installed,
  channel: Channel,
  command: Command,
) => string | void;

const OWN_WAYS: Readonly<Record<number, Taker>> = {
  28: takeCurtainGroupCommand,
  29: takeDoorbellCommand,
  30: takeGatewayCommand,
};

export function takeCommand(
  cloud: Cloud,
  installed: Installed,
  index: unknown,
  command: Command,
): string | void {
  if (!installed.online) return 'offline';
  const channel = installed.channels.find((entry) => entry.index === index);
  if (!channel) return 'no such channel';
  const take = OWN_WAYS[installed.product.uiType] ?? takeSimpleCommand;
  return take(cloud, installed, channel, command);
}
