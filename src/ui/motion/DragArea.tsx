import type { PropsWithChildren, Ref } from 'react';
import { View, type HostInstance, type ViewProps } from 'react-native';
import {
  GestureDetector,
  useCompetingGestures,
  usePanGesture,
  useTapGesture,
} from 'react-native-gesture-handler';

/** Measured from the upper left corner of the area. */
export interface Place {
  x: number;
  y: number;
}

export interface DragAreaProps extends PropsWithChildren<ViewProps> {
  enabled: boolean;
  /** Only to the sides: up and down is left to the page that scrolls. */
  sideways?: boolean;
  /** A tap begins and ends at one place. */
  onDragStart: (place: Place) => void;
  onDragMove: (place: Place) => void;
  onDragEnd: () => void;
  /** It was taken away: by a call, or because the area is no longer enabled. */
  onDragCancel: () => void;
  ref?: Ref<HostInstance>;
}

/** A place on which a finger or the mouse chooses a point. */
export function DragArea({
  enabled,
  sideways = false,
  onDragStart,
  onDragMove,
  onDragEnd,
  onDragCancel,
  ...view
}: DragAreaProps) {
  const pan = usePanGesture({
    enabled,
    activeOffsetX: sideways ? [-3, 3] : undefined,
    failOffsetY: sideways ? [-12, 12] : undefined,
    // At once, before the page behind takes the finger for scrolling.
    minDistance: sideways ? undefined : 1,
    runOnJS: true,
    onActivate: onDragStart,
    onUpdate: onDragMove,
    onDeactivate: ({ canceled }) => (canceled ? onDragCancel() : onDragEnd()),
  });
  const tap = useTapGesture({
    enabled,
    runOnJS: true,
    onActivate(event) {
      onDragStart(event);
      onDragEnd();
    },
  });
  return (
    <GestureDetector gesture={useCompetingGestures(pan, tap)}>
      <View {...view} />
    </GestureDetector>
  );
}
