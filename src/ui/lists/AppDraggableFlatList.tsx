import { cloneElement, useRef, useState, type ReactNode } from 'react';
import {
  ScrollView,
  View,
  type HostInstance,
  type ScrollViewInstance,
  type ScrollViewProps,
} from 'react-native';
import type { RowsProps } from './SortableRows';
import { useSortableRows } from './useSortableRows';

interface Props<Item> extends Omit<ScrollViewProps, 'children'>, RowsProps<Item> {
  ListHeaderComponent?: ReactNode;
  ListFooterComponent?: ReactNode;
}

/**
 * A row is dragged by its `DragHandle`; everywhere else a finger scrolls the list. Who cannot drag needs
 * another way: put buttons for "earlier" and "later" into the rows. Draws every row, so it suits some
 * hundred at most.
 */
export function AppDraggableFlatList<Item>({
  data,
  keyExtractor,
  renderItem,
  onDragEnd,
  gap,
  ListHeaderComponent,
  ListFooterComponent,
  refreshControl,
  ...scroll
}: Props<Item>) {
  const list = useRef<ScrollViewInstance>(null);
  const place = useRef<HostInstance>(null);
  const [isDragging, setIsDragging] = useState(false);
  const sortable = useSortableRows(place, Boolean(onDragEnd));
  const rows = { data, keyExtractor, renderItem, gap };
  return (
    <ScrollView
      showsVerticalScrollIndicator={false}
      nestedScrollEnabled
      {...scroll}
      ref={list}
      // Pulling a row down is no wish to refresh.
      refreshControl={refreshControl && cloneElement(refreshControl, { enabled: !isDragging })}
    >
      {ListHeaderComponent}
      <View ref={place}>
        {sortable ? (
          <sortable.Rows {...rows} onDragEnd={onDragEnd} list={list} onDragging={setIsDragging} />
        ) : (
          <View style={{ gap }}>
            {data.map((item, index) => (
              <View key={keyExtractor(item)}>{renderItem({ item, index, isActive: false })}</View>
            ))}
          </View>
        )}
      </View>
      {ListFooterComponent}
    </ScrollView>
  );
}
