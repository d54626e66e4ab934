import { useNavigation } from '@react-navigation/native';
import { useStore } from '../../core/shapes/useStore';
import { type ScreenInFront, screenInFront } from './screenInFront';

/** For what follows the screen without being drawn anew. */
export function useScreenInFront(): ScreenInFront {
  return screenInFront(useNavigation());
}

export function useInteractionOwnerActive(): boolean {
  return useStore(useScreenInFront());
}
