import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { familyApi } from '../core/api/endpoints/familyApi';
import { useApiResource } from '../core/api/useApiResource';
import { useSelectedFamily } from '../core/family/SelectedFamilyProvider';
import { isValidFamilyList } from '../core/model/validate';
import { routes } from '../core/routes';
import { useStore } from '../core/shapes/useStore';
import { UserWebsocket } from '../core/socket/userWebsocket';
import { createHomes } from './createHomes';

/** The homes of the signed-in person, the one on the screen, and what starts their loads. */
export function useHomes() {
  const navigation = useNavigation();
  const selection = useSelectedFamily();
  const list = useApiResource(familyApi.getFamilyList, { validate: isValidFamilyList });
  const [homes] = useState(() =>
    createHomes({
      selection,
      requestFamilies: list.request,
      openHomeCreation: () => navigation.navigate(routes.FAMILY_SETTINGS, { family: null }),
    }),
  );
  const { familySelectionInitialized, shownFamilyID } = selection;
  useEffect(() => void homes.getFamilyList(), [homes]);
  useEffect(() => {
    if (familySelectionInitialized) homes.selectionRestored();
  }, [homes, familySelectionInitialized]);
  useFocusEffect(useCallback(() => homes.homeShown(shownFamilyID), [homes, shownFamilyID]));
  useEffect(
    () =>
      UserWebsocket.getInstance().subscribeConnection(({ state }) =>
        homes.connectionChanged(state),
      ),
    [homes],
  );
  return { homes, selection, list, isListLoaded: useStore(homes.listLoaded) };
}

export type HomesModel = ReturnType<typeof useHomes>;
