import type { RefObject } from 'react';
import type { View } from 'react-native';

export interface WheelTurn {
  /** More than 1 comes closer. */
  factor: number;
  /** Where the mouse is, from the left top corner of the view. */
  x: number;
  y: number;
}

/** A phone has no wheel. */
export function useWheel(
  _view: RefObject<React.ComponentRef<typeof View> | null>,
  _onTurn: (turn: WheelTurn) => void,
): void {}
