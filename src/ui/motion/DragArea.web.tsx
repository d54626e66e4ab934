import { useEffect, useRef } from 'react';
import { View, type PointerEvent, type ViewStyle } from 'react-native';
import { useTap } from '../buttons/useTap';
import type { DragAreaProps, Place } from './DragArea';

interface Finger {
  id: number;
  x: number;
  y: number;
  drags: boolean;
  /** False for the second tap of a double one that began elsewhere. */
  isMeant: boolean;
}

/** What the browser does itself with a finger there. */
const touch = (touchAction: string): ViewStyle & { touchAction: string; userSelect: string } => ({
  touchAction,
  userSelect: 'none',
});
const SIDEWAYS_TOUCH = touch('pan-y');
const ANY_TOUCH = touch('none');

const areaOf = ({ currentTarget }: PointerEvent): HTMLElement | null =>
  currentTarget instanceof HTMLElement ? currentTarget : null;

function placeOf(event: PointerEvent): Place {
  const { left = 0, top = 0 } = areaOf(event)?.getBoundingClientRect() ?? {};
  return { x: event.nativeEvent.clientX - left, y: event.nativeEvent.clientY - top };
}

/** Uses the browser's own events: the first device would have to wait for the library of gestures. */
export function DragArea({
  enabled,
  sideways = false,
  onDragStart,
  onDragMove,
  onDragEnd,
  onDragCancel,
  style,
  ...view
}: DragAreaProps) {
  const finger = useRef<Finger | null>(null);
  const tap = useTap();

  function drop(): void {
    const drags = finger.current?.drags;
    finger.current = null;
    if (drags) onDragCancel();
  }
  useEffect(() => {
    if (!enabled) drop();
  });

  function isPast({ x, y }: Finger, { clientX, clientY }: PointerEvent['nativeEvent']): boolean {
    const [across, along] = [Math.abs(clientX - x), Math.abs(clientY - y)];
    // The browser tells only later that it takes a slanted scroll for one.
    return sideways ? across >= 3 && across > along : across + along >= 1;
  }

  return (
    <View
      {...view}
      style={[sideways ? SIDEWAYS_TOUCH : ANY_TOUCH, style]}
      onPointerDown={(event) => {
        const { pointerId: id, button, clientX: x, clientY: y } = event.nativeEvent;
        if (!enabled || button !== 0 || finger.current?.drags) return;
        finger.current = { id, x, y, drags: false, isMeant: tap.begins(event) };
      }}
      onPointerMove={(event) => {
        const { current } = finger;
        if (current?.id !== event.nativeEvent.pointerId) return;
        // The mouse was let go outside the area, which did not hear of it: the drag has ended.
        if (event.nativeEvent.buttons === 0) return drop();
        if (current.drags) return onDragMove(placeOf(event));
        if (!current.isMeant || !isPast(current, event.nativeEvent)) return;
        current.drags = true;
        areaOf(event)?.setPointerCapture(current.id);
        onDragStart(placeOf(event));
      }}
      onPointerUp={(event) => {
        const { current } = finger;
        if (current?.id !== event.nativeEvent.pointerId) return;
        finger.current = null;
        if (!current.drags) {
          if (!tap.ends(event)) return;
          onDragStart(placeOf(event));
        }
        onDragEnd();
      }}
      // The page scrolls with that finger instead.
      onPointerCancel={drop}
    />
  );
}
