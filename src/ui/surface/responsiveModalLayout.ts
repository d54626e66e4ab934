/** Window width from which dialogs stand in the middle. */
export const RESPONSIVE_MODAL_BREAKPOINT = 700;
export const RESPONSIVE_MODAL_MAX_WIDTH = 760;
export const RESPONSIVE_MODAL_WIDE_MAX_WIDTH = 1120;
export const RESPONSIVE_MODAL_HEIGHT_RATIO = 0.92;

export interface ModalLayout {
  /** Whether it stands in the middle; else it is a sheet at the bottom. */
  centered: boolean;
  horizontalGutter: number;
  verticalGutter: number;
  maxWidth: number;
  maxHeight: number;
}

interface Settings {
  width: number;
  height: number;
  insets?: { top: number; bottom: number };
  platform?: string;
  wide?: boolean;
}

const positive = (value: number | undefined, fallback: number) =>
  value !== undefined && Number.isFinite(value) && value > 0 ? value : fallback;

/** Windows report a size of 0 while they open: a phone is assumed then. */
export function responsiveModalLayout(settings: Settings): ModalLayout {
  const width = positive(settings.width, 390);
  const height = positive(settings.height, 844);
  const top = positive(settings.insets?.top, 0);
  const bottom = positive(settings.insets?.bottom, 0);
  const centered = settings.platform === 'web' || width >= RESPONSIVE_MODAL_BREAKPOINT;
  const gutter = centered ? 16 : 0;
  const available = centered ? height - top - bottom - 2 * gutter : height - Math.max(top, 8);
  const widest = settings.wide ? RESPONSIVE_MODAL_WIDE_MAX_WIDTH : RESPONSIVE_MODAL_MAX_WIDTH;
  return {
    centered,
    horizontalGutter: gutter,
    verticalGutter: gutter,
    maxWidth: Math.min(widest, Math.max(0, width - 2 * gutter)),
    maxHeight: Math.max(
      0,
      Math.min(Math.floor(RESPONSIVE_MODAL_HEIGHT_RATIO * height), Math.floor(available)),
    ),
  };
}
