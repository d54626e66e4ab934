import type { Channel, Registration } from '../../core/model/types';

/** Where these devices keep all of their state. */
export function channelZero(registration: Registration | null | undefined): Channel | null {
  const channels = Object.values(registration?.device.channels ?? {});
  return channels.find(({ index }) => index === 0) ?? channels[0] ?? null;
}

/**
 * What is held of a device after news, when `mend` has seen the channel before and after them. News
 * that cannot be read must not take away what was known.
 */
export function mendChannelZero(
  held: Registration,
  merged: Registration,
  mend: (before: Channel, after: Channel) => Channel,
): Registration {
  const [before, after] = [channelZero(held), channelZero(merged)];
  const mended = before && after ? mend(before, after) : after;
  if (mended === after) return merged;
  const channels = Object.values(merged.device.channels).map((channel) =>
    channel === after && mended ? mended : channel,
  );
  return { ...merged, device: { ...merged.device, channels } };
}
