import type { Channel, Registration } from '../../core/model/types';

/** The first channel, in which doorbells and curtain groups keep all of their state. */
export function channelZero(registration: Registration | null | undefined): Channel | null {
  const channels = Object.values(registration?.device.channels ?? {});
  return channels.find(({ index }) => index === 0) ?? channels[0] ?? null;
}

/**
 * Lets `mend` correct the first channel after news, which it gets as it was before and after them. News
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
