import { useFocusEffect } from '@react-navigation/native';
import type { FlashListRef } from '@shopify/flash-list';
import { useCallback, useRef } from 'react';

/** A list that was covered cannot scroll before it is laid out again. */
const MOST_FRAMES = 20;

const always = () => true;

/**
 * A browser sends a list back to its top while another screen covers it. This finds the place again;
 * on Android it was never lost. `isKept` is asked when the list goes out of sight: where it says no,
 * the list begins at its top the next time.
 */
export function useKeptPlace<Item>(isKept: () => boolean = always) {
  const list = useRef<FlashListRef<Item>>(null);
  const place = useRef(0);
  useFocusEffect(
    useCallback(() => {
      let frame = 0;
      const find = (attempts: number) => {
        const isThere = list.current?.getAbsoluteLastScrollOffset() === place.current;
        if (place.current === 0 || isThere || attempts === 0) return;
        list.current?.scrollToOffset({ offset: place.current, animated: false });
        frame = requestAnimationFrame(() => find(attempts - 1));
      };
      frame = requestAnimationFrame(() => find(MOST_FRAMES));
      return () => {
        cancelAnimationFrame(frame);
        if (isKept()) {
          place.current = list.current?.getAbsoluteLastScrollOffset() ?? 0;
        } else {
          place.current = 0;
          list.current?.scrollToOffset({ offset: 0, animated: false });
        }
      };
    }, [isKept]),
  );
  return list;
}
