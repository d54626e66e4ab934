import { StackActions, useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { useSelectedFamily } from '../core/family/useLiveHome';
import { sameID } from '../core/model/records';
import type { ResourceId } from '../core/model/types';
import { useFamilySelection } from '../core/selection/SelectedFamilyProvider';
import { homeInUse } from '../core/selection/selection';

/**
 * The home for which a screen was opened, while it is there. Once it is lost the screen leads back to the
 * tabs: what stands on it is of no use in another home. Without `asked` it is the one on the screen.
 */
export function useOwnHome(asked?: ResourceId): ResourceId | null {
  const navigation = useNavigation();
  const shown = useSelectedFamily((home) => home?.pk ?? null);
  const isOwn = shown !== null && (asked === undefined || sameID(shown, asked));
  const [own, setOwn] = useState(isOwn ? shown : null);
  // After a reload of the page the home comes a moment later.
  if (own === null && isOwn) setOwn(shown);
  const isLost = useFamilySelection(
    (selection) => own !== null && !sameID(homeInUse(selection)?.pk, own),
  );
  useFocusEffect(
    useCallback(() => {
      if (isLost) navigation.dispatch(StackActions.popToTop());
    }, [navigation, isLost]),
  );
  return isLost ? null : shown;
}
