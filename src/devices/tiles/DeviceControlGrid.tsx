import type { ReactNode } from 'react';
import {
  StyleSheet,
  useWindowDimensions,
  View,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { ltrLayout } from '../../i18n/direction';
import { useLargeText } from '../../ui/text/useLargeText';
import { physicalGridRows } from './physicalGridRows';

interface Props<Item> {
  /** Null leaves a cell empty. */
  items: readonly (Item | null)[];
  renderItem: (item: Item) => ReactNode;
  keyExtractor?: (item: Item, position: number) => string;
  /** For a card; otherwise for a dialog. */
  compact?: boolean;
  columns?: number;
  /** Keeps the width of a column when there are fewer items than columns. */
  fixedColumns?: boolean;
  gap?: number;
  style?: StyleProp<ViewStyle>;
}

/** Controls in rows of equal cells, from the left to the right in both languages. */
export function DeviceControlGrid<Item>({
  items,
  renderItem,
  keyExtractor = keyByIndex,
  compact = false,
  columns,
  fixedColumns = false,
  gap = compact ? 8 : 10,
  style,
}: Props<Item>) {
  const { width } = useWindowDimensions();
  const wanted = columns ?? (compact ? 2 : columnsFor(width));
  // Where cells are left empty, the places of the others have a meaning.
  const mayNarrow = useLargeText() && !items.includes(null);
  const count = mayNarrow ? Math.min(wanted, 2) : wanted;
  const rows = physicalGridRows(items, count, fixedColumns);
  return (
    <View style={[styles.grid, { gap }, style]}>
      {rows.map((cells, row) => (
        <View key={`row-${row}`} style={[styles.row, { gap }]}>
          {cells.map((item, cell) =>
            item === null ? (
              <View key={`spacer-${row}-${cell}`} aria-hidden style={styles.spacer} />
            ) : (
              <View key={keyExtractor(item, row * cells.length + cell)} style={styles.cell}>
                {renderItem(item)}
              </View>
            ),
          )}
        </View>
      ))}
    </View>
  );
}

function columnsFor(width: number): number {
  if (width >= 900) return 4;
  return width >= 600 ? 3 : 2;
}

function keyByIndex(item: unknown, position: number): string {
  const hasIndex = typeof item === 'object' && item && 'index' in item;
  return hasIndex && typeof item.index === 'number' ? String(item.index) : String(position);
}

// What is no control lets a press through to the card behind it.
const styles = StyleSheet.create({
  grid: { width: '100%', pointerEvents: 'box-none' },
  row: { ...ltrLayout, flexDirection: 'row', pointerEvents: 'box-none' },
  cell: { flex: 1, minWidth: 0, pointerEvents: 'box-none' },
  spacer: { flex: 1, minWidth: 0, pointerEvents: 'none' },
});
