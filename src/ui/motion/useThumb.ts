import { useRef, useState } from 'react';
import { useFocusRing } from '../accessibility/useFocusRing';
import type { DragAreaProps, Place } from './DragArea';

export interface ThumbSettings<Value> {
  /** Where it rests. */
  value: Value;
  disabled: boolean;
  /** What a place in the area stands for. */
  valueAt: (place: Place) => Value;
  /** Where a key or a screen reader's action leads from there; null for what means nothing here. */
  valueAfter: (key: string, value: Value) => Value | null;
  /** Where the thumb is while it moves, and null once it rests, whatever ended that. Only to show it. */
  onMove?: (value: Value | null) => void;
  /**
   * The choice, once for each drag, tap or key, however long the key was held. What was taken away has
   * none: by the page that scrolls, by a call, or because the thumb became disabled.
   */
  onRelease: (value: Value) => void;
}

/** A thumb that finger, mouse, keys and screen readers move within a `DragArea`. */
export function useThumb<Value>(settings: ThumbSettings<Value>) {
  const { value, disabled, valueAt, valueAfter, onMove, onRelease } = settings;
  const { focused, focusProps } = useFocusRing(disabled);
  const ring = focusProps('thumb');
  const [shown, setShown] = useState<Value | null>(null);
  /** The same at once: the next event may come before anything is drawn. */
  const moved = useRef<Value | null>(null);

  function move(next: Value): void {
    if (next !== (moved.current ?? value)) onMove?.(next);
    moved.current = next;
    setShown(next);
  }
  function rest(): void {
    moved.current = null;
    setShown(null);
    onMove?.(null);
  }
  /** Letting go of a held key is a release, too. */
  function release(): void {
    const chosen = moved.current;
    if (chosen === null) return;
    rest();
    if (!disabled) onRelease(chosen);
  }
  function press(key: string): boolean {
    const next = disabled ? null : valueAfter(key, moved.current ?? value);
    if (next !== null) move(next);
    return next !== null;
  }

  const area: DragAreaProps = {
    enabled: !disabled,
    onDragStart: (place) => move(valueAt(place)),
    onDragMove: (place) => move(valueAt(place)),
    onDragEnd: release,
    onDragCancel: rest,
    accessible: true,
    role: 'slider',
    tabIndex: disabled ? -1 : 0,
    onFocus: ring.onFocus,
    onBlur() {
      ring.onBlur();
      release();
    },
    onKeyDown(event) {
      // A press by finger shows no focus ring. Who goes on by key has to see where the keys go.
      ring.onFocus(event);
      if (press(event.nativeEvent.key)) event.preventDefault();
    },
    onKeyUp: release,
    accessibilityActions: [{ name: 'increment' }, { name: 'decrement' }],
    onAccessibilityAction({ nativeEvent }) {
      if (press(nativeEvent.actionName)) release();
    },
  };
  return { shown: shown ?? value, focused, area };
}
