import { useFocusEffect } from '@react-navigation/native';
import type { FlashListRef } from '@shopify/flash-list';
import { useCallback, useRef } from 'react';

/**
 * A browser sends a list back to its top while another screen covers it. This finds the place again;
 * on Android it was never lost.
 */
export function useKeptPlace<Item>() {
  const list = useRef<FlashListRef<Item>>(null);
  const place = useRef(0);
  useFocusEffect(
    useCallback(() => {
      const frame = requestAnimationFrame(() => {
        if (place.current > 0) {
          list.current?.scrollToOffset({ offset: place.current, animated: false });
        }
      });
      return () => {
        cancelAnimationFrame(frame);
        place.current = list.current?.getAbsoluteLastScrollOffset() ?? 0;
      };
    }, []),
  );
  return list;
}
