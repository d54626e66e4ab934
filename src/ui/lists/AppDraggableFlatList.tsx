import { cloneElement, useEffect, useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import {
  ScrollView,
  useWindowDimensions,
  View,
  type HostInstance,
  type ScrollViewInstance,
  type ScrollViewProps,
} from 'react-native';
import { afterFrame } from '../../platform/idle';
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
  role,
  ...scroll
}: Props<Item>) {
  const list = useRef<ScrollViewInstance>(null);
  const place = useRef<HostInstance>(null);
  const follow = useRef<(list: ScrollViewInstance) => void>(null);
  const [isDragging, setIsDragging] = useState(false);
  const sortable = useSortableRows(place, Boolean(onDragEnd));
  useLayoutEffect(() => {
    if (list.current) follow.current?.(list.current);
  }, [sortable]);
  const shown = useScreenfulFirst(data);
  const rows = { data: shown, keyExtractor, renderItem, gap };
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
      {/* The rows alone: what stands before and after them is no part of the list. */}
      <View ref={place} role={role}>
        {sortable ? (
          <sortable.Rows {...rows} ref={follow} onDragEnd={onDragEnd} onDragging={setIsDragging} />
        ) : (
          <View style={{ gap }}>
            {shown.map((item, index) => (
              <View key={keyExtractor(item)}>{renderItem({ item, index, isActive: false })}</View>
            ))}
          </View>
        )}
      </View>
      {ListFooterComponent}
    </ScrollView>
  );
}

/** A card of a device or a room takes about as much of the window's height. */
const ROW = 170;

/** The rows at the edge of the window and below it come a moment later: nobody waits for them. */
function useScreenfulFirst<Item>(data: readonly Item[]): readonly Item[] {
  const count = Math.floor(useWindowDimensions().height / ROW);
  const [isWhole, setIsWhole] = useState(data.length <= count);
  useEffect(() => afterFrame(() => setIsWhole(true)), []);
  return isWhole ? data : data.slice(0, count);
}
