import type { Cloud } from '../cloud.ts';
import type { Channel, ChannelData, Installed, User, Zone } from '../records.ts';
import { channelView, reportView } from '../views.ts';
import { levelIn } from '../world.ts';

/** Everyone who may see the zone. */
export function* viewersOf(zone: Zone): Generator<User> {
  yield zone.home.owner;
  for (const { user } of zone.home.members) if (levelIn(user, zone) !== 4) yield user;
}

/** Tells all viewers what these channels hold now. */
export function report(cloud: Cloud, installed: Installed, channels: readonly Channel[]) {
  cloud.sockets.send(viewersOf(installed.zone), reportView(installed, channels.map(channelView)));
}

/** Writes over some keys of a channel; its version rises even when nothing changes. */
export function write(channel: Channel, patch: ChannelData) {
  channel.data = { ...channel.data, ...patch };
  channel.version++;
}

export function writeAndReport(
  cloud: Cloud,
  installed: Installed,
  channel: Channel,
  patch: ChannelData,
) {
  write(channel, patch);
  report(cloud, installed, [channel]);
}
