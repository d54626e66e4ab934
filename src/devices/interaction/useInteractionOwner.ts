import { useNavigation } from '@react-navigation/native';
import { useStore } from '../../core/shapes/useStore';
import { type InteractionOwner, interactionOwnerOf } from './interactionOwner';

/** For what follows the screen without being drawn anew. */
export function useInteractionOwner(): InteractionOwner {
  return interactionOwnerOf(useNavigation());
}

export function useInteractionOwnerActive(): boolean {
  return useStore(useInteractionOwner());
}
