import type { ReactNode } from 'react';
import {
  StyleSheet,
  useWindowDimensions,
  View,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { ltrLayout } from '../../i18n/direction';
import { physicalGridRows } from './physicalGridRows';

interface Props<Item> {
  /** Null leaves a cell empty. */
  items: readonly (Item | null)[];
  renderItem: (item: Item) => ReactNode;
  keyExtractor?: (item: Item, position: number) => string;
  /** For a card; otherwise for a dialog. */
  compact?: boolean;
  /** Their words are so short that as many stand side by side as on a card. */
  hasShortWords?: boolean;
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
  hasShortWords = compact,
  columns,
  fixedColumns = false,
  gap = compact ? 8 : 10,
  style,
}: Props<Item>) {
  const { width, fontScale } = useWindowDimensions();
  const wanted = columns ?? (compact ? 2 : columnsFor(width));
  // Where cells are left empty, the places of the others have a meaning.
  const mayNarrow = width > 0 && !items.includes(null);
  const most = mostColumns(width / fontScale, gap, hasShortWords ? ON_CARD : IN_DIALOG);
  const count = mayNarrow ? Math.min(wanted, most) : wanted;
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

/** What a grid has around it, and the width that its longest words need, in points at the usual text size. */
const IN_DIALOG = { around: 32, word: 72 };
const ON_CARD = { around: 48, word: 58 };

function mostColumns(width: number, gap: number, { around, word }: typeof IN_DIALOG): number {
  return Math.max(1, Math.floor((width - around + gap) / (word + gap)));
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
