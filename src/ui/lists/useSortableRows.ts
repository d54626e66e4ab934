import type { RefObject } from 'react';
import type { HostInstance } from 'react-native';
import { SortableRows } from './SortableRows';

const sortable = { Rows: SortableRows };

/** Null while the rows cannot be dragged yet. */
export const useSortableRows = (
  _place: RefObject<HostInstance | null>,
  _isWanted: boolean,
): typeof sortable | null => sortable;
