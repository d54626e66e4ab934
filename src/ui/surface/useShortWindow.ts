import { useWindowDimensions } from 'react-native';

/** A phone upright, at the usual size of its texts, is higher. */
const ROOM_FOR_HEADER = 500;

/** Whether a header that stays in sight would leave the content too little room. */
export function useShortWindow(): boolean {
  const { height, fontScale } = useWindowDimensions();
  return height > 0 && height / fontScale < ROOM_FOR_HEADER;
}
