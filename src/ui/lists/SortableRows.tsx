import { useImperativeHandle, useRef, useState, type ReactNode, type Ref } from 'react';
import type { ScrollViewInstance } from 'react-native';
import { useAnimatedRef } from 'react-native-reanimated';
import Sortable from 'react-native-sortables';
import { swallowClick } from '../accessibility/swallowClick';
import { HandleContext } from './DragHandle';

export interface DraggableRow<Item> {
  item: Item;
  index: number;
  /** While this row is being dragged. */
  isActive: boolean;
}

export interface DragEnd<Item> {
  /** All items in the new order. */
  data: Item[];
  from: number;
  to: number;
}

export interface RowsProps<Item> {
  data: readonly Item[];
  keyExtractor: (item: Item) => string;
  renderItem: (row: DraggableRow<Item>) => ReactNode;
  /** Without it the rows stay where they are. */
  onDragEnd?: (end: DragEnd<Item>) => void;
  /** Between the rows. */
  gap?: number;
}

interface Props<Item> extends RowsProps<Item> {
  /** Is told the list, which scrolls with what is dragged to its edge. */
  ref: Ref<(list: ScrollViewInstance) => void>;
  onDragging: (isDragging: boolean) => void;
}

/**
 * Milliseconds after which a touch on the handle picks its row up. A shorter one is a press on what the
 * handle shows.
 */
const PICK_UP = 150;

export function SortableRows<Item>({
  data,
  keyExtractor,
  renderItem,
  onDragEnd,
  gap = 0,
  ref,
  onDragging,
}: Props<Item>) {
  const scrollableRef = useAnimatedRef<ScrollViewInstance>();
  useImperativeHandle(ref, () => (list) => void scrollableRef(list), [scrollableRef]);
  const [drag, setDrag] = useState<{ key: string; onEnd: typeof onDragEnd } | null>(null);
  const hasMoved = useRef(false);
  return (
    <HandleContext value={Sortable}>
      <Sortable.Grid
        data={[...data]}
        keyExtractor={keyExtractor}
        renderItem={({ item, index }) =>
          renderItem({ item, index, isActive: keyExtractor(item) === drag?.key })
        }
        rowGap={gap}
        sortEnabled={Boolean(onDragEnd)}
        scrollableRef={scrollableRef}
        customHandle
        dragActivationDelay={PICK_UP}
        // Whoever touches the handle means to drag: the finger need not rest first.
        dragActivationFailOffset={Infinity}
        activeItemScale={1.03}
        enableActiveItemSnap={false}
        overDrag="vertical"
        inactiveItemOpacity={1}
        // What was picked up may be put down, also when the rows have been fixed meanwhile.
        onDragStart={({ key }) => {
          hasMoved.current = false;
          setDrag({ key, onEnd: onDragEnd });
          onDragging(true);
        }}
        onDragMove={() => {
          hasMoved.current = true;
        }}
        onDragEnd={(end) => {
          setDrag(null);
          onDragging(false);
          // A handle that was held and let go without a move counts as pressed: its click goes through.
          if (hasMoved.current) swallowClick();
          drag?.onEnd?.({ data: end.data, from: end.fromIndex, to: end.toIndex });
        }}
      />
    </HandleContext>
  );
}
