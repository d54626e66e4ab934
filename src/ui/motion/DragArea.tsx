import { type PropsWithChildren, type Ref, useRef } from 'react';
import { View, type GestureResponderEvent, type HostInstance, type ViewProps } from 'react-native';
import {
  GestureDetector,
  useCompetingGestures,
  usePanGesture,
  useTapGesture,
} from 'react-native-gesture-handler';
import { useTap } from '../buttons/useTap';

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

/**
 * Points after which Android scrolls a page. By then a touch is a drag, a scroll or still a tap, and no two
 * of them: a page that scrolls does not end the gestures that began on it.
 */
const SLOP = 8;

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
  const tap = useTap();
  const touch = useRef<{ event: GestureResponderEvent; isMeant: boolean } | null>(null);
  /** Does what a gesture asks for, unless it is the second tap of a double one that began elsewhere. */
  const ifMeant =
    <Event,>(act: (event: Event) => void) =>
    (event: Event) => {
      if (touch.current?.isMeant !== false) act(event);
    };

  const pan = usePanGesture({
    enabled,
    activeOffsetX: sideways ? [-SLOP, SLOP] : undefined,
    failOffsetY: sideways ? [-SLOP, SLOP] : undefined,
    // The drag begins at once, before the page behind takes the finger for scrolling.
    minDistance: sideways ? undefined : 1,
    runOnJS: true,
    onActivate: ifMeant(onDragStart),
    onUpdate: ifMeant(onDragMove),
    onDeactivate: ifMeant(({ canceled }) => (canceled ? onDragCancel() : onDragEnd())),
  });
  const press = useTapGesture({
    enabled,
    maxDeltaX: SLOP,
    maxDeltaY: SLOP,
    runOnJS: true,
    onActivate(place) {
      if (touch.current && !tap.ends(touch.current.event)) return;
      onDragStart(place);
      onDragEnd();
    },
  });
  return (
    <GestureDetector gesture={useCompetingGestures(pan, press)}>
      <View
        {...view}
        // A gesture does not say when the finger came down.
        onTouchStart={(event) => {
          touch.current = { event, isMeant: tap.begins(event) };
        }}
      />
    </GestureDetector>
  );
}
