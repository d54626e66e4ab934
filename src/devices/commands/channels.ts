import type { Channel, Registration } from '../../core/model/types';

export type IndexedChannel = Channel & { index: number };

/** The channels that can be addressed, the first one first. */
export function channelsInOrder({ device }: Registration): IndexedChannel[] {
  return Object.values(device.channels)
    .filter(isIndexed)
    .sort((a, b) => a.index - b.index);
}

function isIndexed(channel: Channel): channel is IndexedChannel {
  return Number.isSafeInteger(channel.index) && Number(channel.index) >= 0;
}
