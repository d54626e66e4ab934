export const TAB_BAR_HEIGHT = 64;
/** Room above the bar for what stands out of it. */
export const TAB_BAR_RAISE = 20;
/** The diameter of the round microphone. */
export const VOICE_SIZE = 64;
export const TAB_BAR_MIN_BOTTOM = 8;
export const TAB_BAR_PHONE_GUTTER = 12;
export const TAB_BAR_MAX_WIDTH = 760;
/** Counted until the mini player has been measured, and at least. */
export const MINI_PLAYER_MIN_HEIGHT = 64;
export const MINI_PLAYER_GAP = 8;

export function tabBarBottomInset(bottom = 0): number {
  return Math.max(Number.isFinite(bottom) ? bottom : 0, TAB_BAR_MIN_BOTTOM);
}

export function tabBarClearance(bottom = 0): number {
  return TAB_BAR_HEIGHT + TAB_BAR_RAISE + tabBarBottomInset(bottom);
}

export function miniPlayerClearance(height: number): number {
  if (!Number.isFinite(height) || height <= 0) return 0;
  return Math.max(MINI_PLAYER_MIN_HEIGHT, height) + MINI_PLAYER_GAP;
}
