import { levelIn } from '../access.ts';
import type { Cloud } from '../cloud.ts';
import type { Channel, ChannelData, Installed, User, Zone } from '../records.ts';
import { channelView, reportView } from '../views.ts';
import { kindOf } from './kinds.ts';

/** Everyone who may see the zone. */
export function* viewersOf(zone: Zone): Generator<User> {
  yield zone.home.owner;
  for (const { user } of zone.home.members) if (levelIn(user, zone) !== 4) yield user;
}

/** Tells all viewers what these channels hold now. */
export function report(cloud: Cloud, installed: Installed, channels: readonly Channel[]) {
  const views = channels.map((channel) => liveView(installed, channel));
  cloud.sockets.send(viewersOf(installed.zone), reportView(installed, views));
}

/** Tells all viewers data of a channel that are not its stored ones. */
export function reportAs(cloud: Cloud, installed: Installed, channel: Channel, data: ChannelData) {
  if (!installed.online) return;
  const view = { ...channelView(channel), data };
  cloud.sockets.send(viewersOf(installed.zone), reportView(installed, [view]));
}

/** While an operation runs, its last report stands in for the stored data. */
export function liveView(installed: Installed, channel: Channel) {
  const view = channelView(channel);
  return installed.operation && channel.index === 0 ? { ...view, data: installed.operation } : view;
}

/** Writes over some keys of a channel. Its version rises even when nothing changes. */
export function change(cloud: Cloud, installed: Installed, channel: Channel, patch: ChannelData) {
  const before = channel.data;
  const follows = kindOf(installed.product.uiType).channels[channel.index]?.follows;
  channel.data = { ...before, ...follows?.[Number(patch.value)], ...patch };
  channel.version++;
  // What happens while the line is down is reported when it is back.
  if (installed.online) report(cloud, installed, [channel]);
  cloud.onChange(installed, channel, before);
}

/** Runs a later step of the device, in place of an earlier one of the same name. */
export function later(
  cloud: Cloud,
  installed: Installed,
  name: string,
  delayMs: number,
  step: () => void,
) {
  stop(installed, name);
  const { causes } = cloud;
  const timer = cloud.clock.after(delayMs, () => {
    installed.timers.delete(name);
    causedBy(cloud, causes, step);
  });
  installed.timers.set(name, timer);
}

export function stop(installed: Installed, name: string) {
  installed.timers.get(name)?.cancel();
  installed.timers.delete(name);
}

export function causedBy(cloud: Cloud, causes: ReadonlySet<number>, step: () => void) {
  const outer = cloud.causes;
  cloud.causes = causes;
  try {
    step();
  } finally {
    cloud.causes = outer;
  }
}
