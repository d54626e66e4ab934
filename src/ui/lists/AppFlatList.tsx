import type { Ref } from 'react';
import { FlatList, type FlatListProps } from 'react-native';

/** A vertical list without a scroll bar, which also scrolls inside another one. */
export function AppFlatList<Item>(props: FlatListProps<Item> & { ref?: Ref<FlatList<Item>> }) {
  return <FlatList showsVerticalScrollIndicator={false} nestedScrollEnabled {...props} />;
}
