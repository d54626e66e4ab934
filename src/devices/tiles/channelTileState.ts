import { channelValue } from '../../core/model/merge';
import type { Channel } from '../../core/model/types';
import type { PlainTextKey } from '../../i18n/i18n';
import { type CommandProblem, deviceCommandMessageKey } from '../commands/deviceCommandLifecycle';

/** Whether the last command failed, or how. */
export type CommandFailure = boolean | CommandProblem;

export function failureMessageKey(error: CommandFailure): PlainTextKey | null {
  return error ? deviceCommandMessageKey(error === true ? null : error) : null;
}

export interface ChannelTileInput {
  channel: Pick<Channel, 'data'>;
  /** A command of this channel is under way. */
  pending?: boolean;
  error?: CommandFailure;
  disabled?: boolean;
  /** An output that only gives a pulse: it is asked for, never on or off. */
  momentary?: boolean;
  /** No report showed the last pulse. */
  unconfirmed?: boolean;
  /** That pulse had left for the device. */
  dispatched?: boolean;
}

export interface ChannelTileState {
  on: boolean;
  /** The device has said whether it is on, or need not say it. */
  known: boolean;
  /** Unless a command is under way. */
  canPress: boolean;
  /** What a press asks for. */
  next: 0 | 1;
  stateKey: PlainTextKey;
  hintKey: PlainTextKey | null;
}

export function channelTileState(input: ChannelTileInput): ChannelTileState {
  const { channel, disabled = false, momentary = false } = input;
  const value = channelValue(channel);
  const on = !momentary && (value === 1 || value === true);
  const known = momentary || on || value === 0 || value === false;
  return {
    on,
    known,
    canPress: known && !disabled,
    next: on ? 0 : 1,
    stateKey: stateKey(input, known, on),
    hintKey: hintKey(input, known),
  };
}

function stateKey(input: ChannelTileInput, known: boolean, on: boolean): PlainTextKey {
  const { error = false, pending, momentary, unconfirmed, dispatched } = input;
  const failure = failureMessageKey(error);
  if (failure) return failure;
  if (pending) return 'home.commandPending';
  if (momentary && unconfirmed) {
    return dispatched ? 'home.wcPulseSent' : 'home.wcPulseNotConfirmed';
  }
  if (momentary) return 'home.wcPulseTrigger';
  if (!known) return 'home.stateUnknown';
  return on ? 'public.on' : 'public.off';
}

function hintKey(input: ChannelTileInput, known: boolean): PlainTextKey | null {
  const { error = false, momentary, unconfirmed } = input;
  if (!known) return 'home.stateUnknown';
  if (!momentary) return null;
  return failureMessageKey(error) ?? (unconfirmed ? 'home.wcPulseUnconfirmed' : 'home.wcPulseHint');
}
