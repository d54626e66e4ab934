import type { Channel } from '../../../core/model/types';
import { readNumber } from '../../tiles/deviceMetric';
import {
  type CurtainCommandSpec,
  curtainCommandSpecs,
  type CurtainOrientation,
} from './curtainCommands';

/** What one kind of curtain device consists of. */
export interface CurtainLayout {
  /** Without them, whatever is no switch is a curtain. */
  curtainChannelIndices?: readonly number[];
  toggleChannelIndices?: readonly number[];
  /** How each curtain hangs; one that is not named hangs like the first. */
  orientations?: readonly CurtainOrientation[];
}

export interface Curtain {
  channel: Channel;
  commands: readonly CurtainCommandSpec[];
}

export interface CurtainParts {
  curtains: readonly Curtain[];
  /** Plain switches in the same device. */
  toggles: readonly Channel[];
}

export function curtainParts(
  channels: readonly Channel[],
  { curtainChannelIndices, toggleChannelIndices = [], orientations = [] }: CurtainLayout,
): CurtainParts {
  const isToggle = ({ index = 0 }: Channel) => toggleChannelIndices.includes(index);
  const isCurtain = ({ index = 0 }: Channel) => curtainChannelIndices?.includes(index) ?? true;
  return {
    curtains: channels
      .filter((channel) => isCurtain(channel) && !isToggle(channel))
      .map((channel, at) => ({
        channel,
        commands: curtainCommandSpecs(orientations[at] ?? orientations[0]),
      })),
    toggles: channels.filter(isToggle),
  };
}

/** What a curtain does, as its commands have it; null when it has not told. */
export const directionOf = ({ data }: Channel) => readNumber(data['value']);

export function isMoving(curtain: Channel): boolean {
  const direction = directionOf(curtain);
  return direction === 1 || direction === 2;
}

/** One control of the card. */
export type QuickCommand =
  | { toggle: Channel }
  | {
      curtain: Curtain;
      command: CurtainCommandSpec;
      /** Stands on it in place of the direction, where the card moves several curtains. */
      isNamed: boolean;
    };

const CARD_CELLS = 4;

/** What fits on the card: all of one curtain, or the way there and back of two. */
export function quickCommands({ curtains, toggles }: CurtainParts): QuickCommand[] {
  const hasRoom = toggles.length === 0 && curtains.length === 1;
  const isNamed = toggles.length === 0 && curtains.length > 1;
  const shown = curtains.slice(0, toggles.length > 0 ? 1 : 2);
  const commands = shown.flatMap((curtain) =>
    curtain.commands
      .filter(({ value }) => hasRoom || value !== 0)
      .map((command) => ({ curtain, command, isNamed })),
  );
  return [...toggles.map((toggle) => ({ toggle })), ...commands].slice(0, CARD_CELLS);
}
