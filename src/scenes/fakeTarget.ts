import type { Device, PlainRecord } from '../core/model/types';
import { sceneChannelsOf, type SceneTarget } from './model/sceneTargets';

interface Settings extends Partial<Device> {
  /** The index of the channel that is aimed at. */
  index?: number;
  data?: PlainRecord;
  /** How many channels the device has. */
  channels?: never;
  count?: number;
}

/** For tests: one channel of a device of that type. Its pk is 100 and the index. */
export function createTarget(
  ui_type: number,
  { index = 0, data = {}, count = index + 1, ...device }: Settings = {},
): SceneTarget {
  const channels = Array.from({ length: count }, (_, at) => ({
    pk: 100 + at,
    index: at,
    name: `Output ${at + 1}`,
    data: at === index ? data : {},
  }));
  const registration = {
    pk: 7,
    name: 'Device',
    device: { pk: 70, device_id: 'sim-7', is_online: true, ...device, ui_type, channels },
  };
  const channel = sceneChannelsOf(registration)[index];
  if (!channel) throw new Error(`The device has no channel ${index}`);
  return { registration, channel };
}
