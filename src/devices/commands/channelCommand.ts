import { channelVersion } from '../../core/model/channelVersion';
import type { Channel, PlainRecord, Registration } from '../../core/model/types';
import { deviceCommandFeedbackMatches, deviceStateReady } from './deviceCommandBuilder';
import {
  type CommandProblem,
  type DeviceCommandOperation,
  type DeviceCommandResult,
  type DeviceCommandStatus,
  isDeviceCommandFailure,
} from './deviceCommandLifecycle';
import { isBlameless } from './lineAnswer';

/** A widget's own test of whether a report shows the command. */
export type AcknowledgementTest = (channel: Channel, payload: PlainRecord) => boolean;

/** What is remembered of a command while it runs and after it ended. */
export interface ChannelCommand {
  /** As the person asked for it, with what no report will show. A retry repeats this. */
  readonly asked: PlainRecord;
  readonly acknowledges?: AcknowledgementTest;
  /** Levels that were asked for since it left: they go out once the device has answered. */
  readonly next?: PlainRecord;
  /** The channel as it was when the command left: until then no report can be an answer. */
  readonly left?: Channel;
  /** Only a newer version of the channel shows that it happened. */
  readonly action: boolean;
  /** Ends by itself: without a report it counts as unconfirmed, not as failed. */
  readonly pulse: boolean;
  readonly management: boolean;
}

export type ChannelOperation = DeviceCommandOperation<ChannelCommand>;
export type ChannelResult = DeviceCommandResult<ChannelCommand>;

/** The command that runs on a channel, or the outcome of its last one. */
export type ChannelCommandState = Pick<ChannelOperation, 'id' | 'key' | 'payload'> &
  Pick<ChannelResult, 'reason' | 'dispatched'> & { readonly status: DeviceCommandStatus };

/** What a channel shall show once everything is done that was asked of it. */
export const wishOf = ({
  payload,
  metadata,
}: Pick<ChannelOperation, 'payload' | 'metadata'>): PlainRecord => ({
  ...payload,
  ...metadata.next,
});

type ByChannel<T> = Readonly<Record<number, T>>;

export interface ChannelCommands {
  readonly commandStates: ByChannel<ChannelCommandState>;
  /** What the running commands will change. */
  readonly pending: ByChannel<PlainRecord>;
  readonly errors: ByChannel<CommandProblem>;
}

export function readChannelCommands(states: readonly ChannelCommandState[]): ChannelCommands {
  const commandStates: Record<string, ChannelCommandState> = {};
  const pending: Record<string, PlainRecord> = {};
  const errors: Record<string, CommandProblem> = {};
  for (const state of states) {
    const { key, status, payload, reason } = state;
    commandStates[key] = state;
    if (status === 'requested') pending[key] = payload;
    if (isDeviceCommandFailure(status)) errors[key] = isBlameless(reason) ? reason : status;
  }
  return { commandStates, pending, errors };
}

/** Whether the channel, which was reported live just now, shows that the command took effect. */
export function isAcknowledged(
  registration: Registration,
  channel: Channel,
  { payload, metadata }: Pick<ChannelOperation, 'payload' | 'metadata'>,
): boolean {
  const { left, action } = metadata;
  if (!left || (action && !isNewerVersion(channel.version, left.version))) return false;
  if (!deviceStateReady(registration, channel)) return false;
  return metadata.acknowledges
    ? metadata.acknowledges(channel, payload)
    : deviceCommandFeedbackMatches(registration, channel, payload);
}

export function isNewerVersion(version: unknown, baseline: unknown): boolean {
  const [now, before] = [channelVersion(version), channelVersion(baseline)];
  return now !== null && before !== null && now > before;
}
