const GAP = 12;
const MIN_ITEM_WIDTH = 280;
const MAX_COLUMNS = 3;

/** Height of the player's line with the camera's name. */
const HEADER_HEIGHT = 52;

const isLength = (value: number | undefined): value is number =>
  value !== undefined && Number.isFinite(value) && value > 0;
const widthOf = (width: number) => (isLength(width) ? width : 320);

export function cameraListLayout(listWidth: number) {
  const width = widthOf(listWidth);
  const inset = Math.min(12, width / 20);
  const inner = Math.max(1, width - 2 * inset);
  const fitting = Math.floor((inner + GAP) / (MIN_ITEM_WIDTH + GAP));
  const columns = Math.min(MAX_COLUMNS, Math.max(1, fitting));
  const itemWidth = Math.max(1, (inner - GAP * (columns - 1)) / columns);
  return { columns, inset, gap: GAP, itemWidth };
}

interface PlayerRoom {
  width: number;
  windowHeight: number;
  /** For picture and header together. */
  maxHeight?: number;
}

/** A picture of 16:9 that leaves room for the list. */
export function cameraPlayerLayout({ width, windowHeight, maxHeight }: PlayerRoom) {
  const ofWindow = 0.46 * (isLength(windowHeight) ? windowHeight : 640);
  const cap = isLength(maxHeight)
    ? Math.max(1, maxHeight - HEADER_HEIGHT)
    : Math.min(480, Math.max(96, ofWindow));
  const videoHeight = Math.max(1, Math.min((widthOf(width) * 9) / 16, cap));
  return { videoHeight, headerHeight: HEADER_HEIGHT, height: videoHeight + HEADER_HEIGHT };
}
