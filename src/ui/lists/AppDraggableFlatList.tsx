import { cloneElement, useRef, useState, type ReactNode } from 'react';
import type { ScrollViewProps } from 'react-native';
import Animated, { useAnimatedRef } from 'react-native-reanimated';
import Sortable from 'react-native-sortables';
import { swallowClick } from '../accessibility/swallowClick';

export interface DraggableRow<Item> {
  item: Item;
  index: number;
  /** While this row is being dragged. */
  isActive: boolean;
}

export interface DragEnd<Item> {
  /** In the new order. */
  data: Item[];
  from: number;
  to: number;
}

/**
 * Milliseconds after which a touch on the handle picks its row up. A shorter one is a press on what the
 * handle shows.
 */
const PICK_UP = 150;

interface Props<Item> extends Omit<ScrollViewProps, 'children'> {
  data: readonly Item[];
  keyExtractor: (item: Item) => string;
  renderItem: (row: DraggableRow<Item>) => ReactNode;
  /** Without it the rows stay where they are. */
  onDragEnd?: (end: DragEnd<Item>) => void;
  columns?: number;
  /** Between the rows and columns. */
  gap?: number;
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
  columns = 1,
  gap = 0,
  ListHeaderComponent,
  ListFooterComponent,
  refreshControl,
  ...scroll
}: Props<Item>) {
  const scrollableRef = useAnimatedRef<Animated.ScrollView>();
  const [drag, setDrag] = useState<{ key: string; onEnd: typeof onDragEnd } | null>(null);
  const hasMoved = useRef(false);
  return (
    <Animated.ScrollView
      showsVerticalScrollIndicator={false}
      nestedScrollEnabled
      {...scroll}
      ref={scrollableRef}
      // Pulling a row down is no wish to refresh.
      refreshControl={refreshControl && cloneElement(refreshControl, { enabled: !drag })}
    >
      {ListHeaderComponent}
      <Sortable.Grid
        data={[...data]}
        keyExtractor={keyExtractor}
        renderItem={({ item, index }) =>
          renderItem({ item, index, isActive: keyExtractor(item) === drag?.key })
        }
        columns={columns}
        rowGap={gap}
        columnGap={gap}
        sortEnabled={Boolean(onDragEnd)}
        scrollableRef={scrollableRef}
        customHandle
        dragActivationDelay={PICK_UP}
        // Whoever touches the handle means to drag: the finger need not rest first.
        dragActivationFailOffset={Infinity}
        activeItemScale={1.03}
        enableActiveItemSnap={false}
        overDrag={columns === 1 ? 'vertical' : 'both'}
        inactiveItemOpacity={1}
        // What was picked up may be put down, also when the rows have been fixed meanwhile.
        onDragStart={({ key }) => {
          hasMoved.current = false;
          setDrag({ key, onEnd: onDragEnd });
        }}
        onDragMove={() => {
          hasMoved.current = true;
        }}
        onDragEnd={(end) => {
          setDrag(null);
          // Held and let go again, the handle was pressed.
          if (hasMoved.current) swallowClick();
          drag?.onEnd?.({ data: end.data, from: end.fromIndex, to: end.toIndex });
        }}
      />
      {ListFooterComponent}
    </Animated.ScrollView>
  );
}
