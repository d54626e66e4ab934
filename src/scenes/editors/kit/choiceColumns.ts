/** From these window widths on, three and four outputs stand side by side. */
const THREE = 520;
const FOUR = 700;

/** A window reports a width of 0 while it opens: a phone is assumed then. */
const widthOf = (width: number) => (width > 0 ? width : 390);

export function sceneChannelColumns(window: number): number {
  const width = widthOf(window);
  if (width >= FOUR) return 4;
  return width >= THREE ? 3 : 2;
}

/** Two choices always stand side by side, more of them where there is room. */
export const sceneChoiceColumns = (window: number, count: number): number =>
  count < 3 ? Math.max(1, count) : Math.min(count, widthOf(window) >= FOUR ? 4 : 2);
