import { deviceChannelOf, type DeviceChannel } from './deviceChannel';
import type { ConventionalDeviceController } from './useConventionalDeviceController';

export type { ControlState } from './deviceChannel';
export type FirstChannel = DeviceChannel;

/** For the many devices that say and do everything on one channel. */
export const firstChannelOf = (controller: ConventionalDeviceController): FirstChannel =>
  deviceChannelOf(controller, controller.channels[0]);
