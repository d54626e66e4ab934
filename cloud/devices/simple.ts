import type { Cloud } from '../cloud.ts';
import type { Channel, ChannelData, Installed } from '../records.ts';
import { accept } from './accept.ts';
import type { Command } from './accept.ts';
import { kindOf } from './kinds.ts';
import type { ChannelKind } from './kinds.ts';
import { change, later, stop } from './reports.ts';

/** Every type whose commands only write keys; the table says which, and what follows by itself. */
export function takeSimpleCommand(
  cloud: Cloud,
  installed: Installed,
  channel: Channel,
  command: Command,
): string | void {
  const kind = kindOf(installed.product.uiType).channels[channel.index];
  if (!kind) return 'no such channel';
  if (kind.afterwards === 'travel' && typeof channel.data.duration !== 'number') {
    return 'no travel time';
  }
  const sent = accept(kind, command);
  if (typeof sent === 'string') return sent;
  const reported = Object.entries(sent).filter(([key]) => !kind.accepts[key]?.unreported);
  change(cloud, installed, channel, Object.fromEntries(reported));
  if (kind.afterwards) AFTERWARDS[kind.afterwards](cloud, installed, channel, sent);
}

const PUSH_MS = 500;
const HELD_CURTAIN_SECONDS = 1;
const LEARNING_MS = 2000;

type Afterwards = (cloud: Cloud, installed: Installed, channel: Channel, sent: ChannelData) => void;

const AFTERWARDS: Readonly<Record<NonNullable<ChannelKind['afterwards']>, Afterwards>> = {
  switchOff(cloud, installed, channel, sent) {
    const seconds = sent.value === 1 ? Number(sent.duration ?? 0) : 0;
    returnToZero(cloud, installed, channel, seconds * 1000);
  },
  push(cloud, installed, channel, sent) {
    const { pushbutton, autoon = 0 } = installed.settings;
    if (autoon && channel.index === 0) switchAlong(cloud, installed, autoon, sent.value === 1);
    returnToZero(cloud, installed, channel, pushbutton && sent.value === 1 ? PUSH_MS : 0);
  },
  pulse(cloud, installed, channel, sent) {
    returnToZero(cloud, installed, channel, sent.value === 1 ? PUSH_MS : 0);
  },
  travel(cloud, installed, channel, sent) {
    if (!('value' in sent)) return;
    const seconds = installed.settings.presshold
      ? HELD_CURTAIN_SECONDS
      : Number(channel.data.duration);
    returnToZero(cloud, installed, channel, sent.value === 0 ? 0 : seconds * 1000);
  },
  learn(cloud, installed, channel, sent) {
    stop(installed, 'learn');
    if (sent.pairing !== 1 || installed.conduct.outcome.learn === 'timeout') return;
    later(cloud, installed, 'learn', LEARNING_MS, () =>
      change(cloud, installed, channel, { [`ch${Number(sent.channel)}`]: 1 }),
    );
  },
};

/** Sets the channel back to 0 after the delay. A delay of 0 only cancels an earlier call. */
function returnToZero(cloud: Cloud, installed: Installed, channel: Channel, delayMs: number) {
  const name = `zero ${channel.index}`;
  stop(installed, name);
  if (delayMs === 0) return;
  later(cloud, installed, name, delayMs, () => change(cloud, installed, channel, { value: 0 }));
}

/** The bathroom switch: its main light takes a pulse and two outputs along, by the bits of the mask. */
function switchAlong(cloud: Cloud, installed: Installed, mask: number, on: boolean) {
  const [, pulse, second, third] = installed.channels;
  const follow = (channel: Channel | undefined) =>
    channel &&
    takeSimpleCommand(cloud, installed, channel, { data: { value: on ? 1 : 0 }, manages: true });
  if (mask & 1 && on) follow(pulse);
  if (mask & 2) follow(second);
  if (mask & 4) follow(third);
}
