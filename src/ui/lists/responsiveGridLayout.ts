export const WIDE_CONTENT_MAX_WIDTH = 1600;
export const PRODUCT_DETAIL_MAX_WIDTH = 1000;

export interface GridSettings {
  viewportWidth?: number;
  maxContentWidth?: number;
  horizontalPadding?: number | null;
  gap?: number | null;
  /** Window width from which the columns follow the space; below it `phoneColumns` holds. */
  phoneBreakpoint?: number;
  phoneColumns?: number;
  minColumnWidth?: number;
  maxColumns?: number;
}

export interface GridLayout {
  contentWidth: number;
  columns: number;
  itemWidth: number;
  gap: number;
  horizontalPadding: number;
  /** From the window's edge to the first column of centred content. */
  outerInset: number;
}

const positive = (value: number | undefined, fallback: number) =>
  value !== undefined && Number.isFinite(value) && value > 0 ? value : fallback;

const whole = (value: number | undefined, fallback: number) =>
  Math.max(1, Math.floor(positive(value, fallback)));

/** An absent distance takes the default, an unreadable one is none. */
const distance = (value: number | null | undefined) =>
  value === undefined ? 12 : positive(value ?? 0, 0);

export function responsiveGridLayout(settings: GridSettings = {}): GridLayout {
  const viewport = positive(settings.viewportWidth, 390);
  const horizontalPadding = distance(settings.horizontalPadding);
  const gap = distance(settings.gap);
  const cap = positive(settings.maxContentWidth ?? WIDE_CONTENT_MAX_WIDTH, viewport);
  const contentWidth = Math.min(viewport, cap);
  const inner = Math.max(0, contentWidth - 2 * horizontalPadding);
  const most = whole(settings.maxColumns, 4);
  const fitting = Math.floor((inner + gap) / (positive(settings.minColumnWidth, 340) + gap));
  const phone = viewport < positive(settings.phoneBreakpoint, 700);
  const columns = Math.min(most, phone ? whole(settings.phoneColumns, 1) : Math.max(1, fitting));
  return {
    contentWidth,
    columns,
    itemWidth: Math.max(0, (inner - gap * (columns - 1)) / columns),
    gap,
    horizontalPadding,
    outerInset: Math.max(0, (viewport - contentWidth) / 2) + horizontalPadding,
  };
}

const preset = (settings: GridSettings) => (viewportWidth?: number) =>
  responsiveGridLayout({ ...settings, viewportWidth });

export const homeDeviceGridLayout = preset({ maxContentWidth: Infinity, minColumnWidth: 360 });
export const sceneGridLayout = preset({ horizontalPadding: 16 });
export const productCategoryGridLayout = preset({
  horizontalPadding: 16,
  phoneColumns: 2,
  minColumnWidth: 240,
  maxColumns: 5,
});
export const productListGridLayout = preset({ horizontalPadding: 16 });

export const cappedContentWidth = (width?: number, cap?: number) =>
  Math.min(positive(width, 390), positive(cap, 760));
