import { useFocusEffect, useNavigation, useRoute } from '@react-navigation/native';
import type { FlashListRef } from '@shopify/flash-list';
import { useCallback, useRef } from 'react';

/** A list that was covered cannot scroll before it is laid out again. */
const MOST_FRAMES = 20;

/**
 * A browser sends a list back to its top while another screen covers it. This finds the place again;
 * on Android it was never lost. With `onLeft` the list begins at its top after another tab was chosen,
 * which calls it.
 */
export function useKeptPlace<Item>(onLeft?: () => void) {
  const navigation = useNavigation();
  const { key } = useRoute();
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
        place.current = list.current?.getAbsoluteLastScrollOffset() ?? 0;
        const tabs = navigation.getState();
        if (!onLeft || tabs?.routes[tabs.index]?.key === key) return;
        place.current = 0;
        list.current?.scrollToOffset({ offset: 0, animated: false });
        onLeft();
      };
    }, [navigation, key, onLeft]),
  );
  return list;
}
