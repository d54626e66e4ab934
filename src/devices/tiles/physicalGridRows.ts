/**
 * Cuts a list into rows of equal length, the last one filled up with nulls. A short list spreads
 * over the whole width unless the columns are fixed.
 */
export function physicalGridRows<Item>(
  items: readonly (Item | null)[],
  columns: number,
  fixedColumns = false,
): (Item | null)[][] {
  const wanted = Number.isFinite(columns) ? Math.max(1, Math.floor(columns)) : 1;
  const length = fixedColumns ? wanted : Math.min(wanted, items.length);
  const rows: (Item | null)[][] = [];
  for (let start = 0; start < items.length; start += length) {
    rows.push(Array.from({ length }, (_, cell) => items[start + cell] ?? null));
  }
  return rows;
}
