import { useWindowDimensions } from 'react-native';

/** In the points that a text has at its usual size. */
const ROOM_FOR_TWO = 280;

/**
 * Whether so few letters fit side by side that a field and its button take a line each: large system
 * text, or a page zoomed in a browser.
 */
export function useLargeText(): boolean {
  const { width, fontScale } = useWindowDimensions();
  // A window has no size yet while it opens.
  return width > 0 && width / fontScale < ROOM_FOR_TWO;
}
