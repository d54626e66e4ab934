import type { ViewStyle } from 'react-native';
import { row } from '../../i18n/direction';
import { space } from '../../theme/measures';

export type Columns = 1 | 2;

export const CONTENT_WIDTH = 1000;
const ROOM_FOR_TWO = 820;

/** `width`: what the window leaves between its insets. */
export const columnsFor = (width: number): Columns =>
  Math.min(width, CONTENT_WIDTH) >= ROOM_FOR_TWO ? 2 : 1;

/** The style of a section in `columnsRow`. */
export const columnStyle = (columns: Columns): ViewStyle => ({
  width: columns === 2 ? '48.8%' : '100%',
});

/** The style of a row that wraps, made at each drawing since it follows the language. */
export const columnsRow = (): ViewStyle => ({
  flexDirection: row(),
  flexWrap: 'wrap',
  justifyContent: 'space-between',
  rowGap: space.large,
});
