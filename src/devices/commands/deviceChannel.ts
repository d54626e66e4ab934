import type { Channel, PlainRecord } from '../../core/model/types';
import type { CommandProblem } from './deviceCommandLifecycle';
import type { ConventionalDeviceController } from './useConventionalDeviceController';

/** How one control of a device stands. */
export interface ControlState {
  pending: boolean;
  error: CommandProblem | false;
  disabled: boolean;
}

export interface DeviceChannel {
  /** Empty when the device has no channel. */
  data: PlainRecord;
  /** What was asked for last, on top of what the device says: levels are shown, and changed, from here. */
  wanted: PlainRecord;
  /** May be commanded now, as far as the device and the user's rights go. */
  isUsable: boolean;
  /** What the running command will change. */
  pending?: PlainRecord;
  /** How the last command failed. */
  error?: CommandProblem;
  /** What the last command asked for, when it failed. */
  failed?: PlainRecord;
  /** Null is nothing to send. */
  send: (patch: PlainRecord | null) => void;
  /** Sends once more what failed. */
  retry: () => void;
  /** The state of the control whose commands `isOwn` knows. It is disabled while another one waits. */
  stateOf: (isOwn: (patch: PlainRecord) => boolean) => ControlState;
  /** The same for a control that no other command holds back: it sets a level, or stops what moves. */
  freeStateOf: DeviceChannel['stateOf'];
}

/** One of the channels that the controller names, with one command at a time. */
export function deviceChannelOf(
  controller: ConventionalDeviceController,
  channel: Channel | undefined,
): DeviceChannel {
  const { canControl, online, errors, commandStates } = controller;
  const { index = 0, data = {} } = channel ?? {};
  const pending = controller.pending[index];
  const error = errors[index];
  const failed = error && commandStates[index]?.payload;
  const isUsable = canControl && online && channel !== undefined;
  const stateOf = (isOwn: (patch: PlainRecord) => boolean): ControlState => {
    const isPending = !!pending && isOwn(pending);
    return {
      pending: isPending,
      error: !!failed && isOwn(failed) && (error ?? false),
      disabled: !isUsable || (!!pending && !isPending),
    };
  };
  return {
    data,
    wanted: { ...data, ...pending },
    isUsable,
    pending,
    error,
    failed,
    send: (patch) => patch && controller.sendChannelData(index, patch),
    retry: () => controller.retryChannelData(index),
    stateOf,
    freeStateOf: (isOwn) => ({ ...stateOf(isOwn), disabled: !isUsable }),
  };
}

/** The first channel, on which many devices say and do everything. */
export const firstChannelOf = (controller: ConventionalDeviceController): DeviceChannel =>
  deviceChannelOf(controller, controller.channels[0]);
