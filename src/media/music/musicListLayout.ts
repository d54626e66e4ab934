/** From this width on a wide window shows the player beside the list. */
const SIDE_BY_SIDE = 850;

/** How the Music tab fills a window. */
export function musicListLayout(width: number, height: number) {
  const contentWidth = Math.min(width, 1280);
  return {
    contentWidth,
    sideBySide: width >= SIDE_BY_SIDE && width > height,
    playerWidth: Math.min(400, Math.max(320, contentWidth * 0.36)),
  };
}
