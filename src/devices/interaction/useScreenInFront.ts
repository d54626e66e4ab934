import { useNavigation } from '@react-navigation/native';
import { useStore } from '../../core/shapes/useStore';
import { type ScreenInFront, screenInFront } from './screenInFront';

/** For controllers: they follow whether the screen is in front, and nothing is drawn anew for it. */
export function useScreenInFront(): ScreenInFront {
  return screenInFront(useNavigation());
}

export function useInteractionOwnerActive(): boolean {
  return useStore(useScreenInFront());
}
