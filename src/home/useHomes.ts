import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { familyApi } from '../core/api/endpoints/familyApi';
import { useApiResource } from '../core/api/useApiResource';
import { liveHome } from '../core/family/liveHome';
import { isValidFamilyList } from '../core/model/validate';
import { routes } from '../core/routes';
import { useFamilyOperations, useFamilySelection } from '../core/selection/SelectedFamilyProvider';
import { shownFamilyID } from '../core/selection/selection';
import { UserWebsocket } from '../core/socket/userWebsocket';
import { createHomes } from './createHomes';

/** The homes of the signed-in person, and what starts their loads. */
export function useHomes() {
  const navigation = useNavigation();
  const selection = useFamilyOperations();
  const isRestored = useFamilySelection(({ initialized }) => initialized);
  const shownID = useFamilySelection(shownFamilyID);
  const list = useApiResource(familyApi.getFamilyList, { validate: isValidFamilyList });
  const [homes] = useState(() =>
    createHomes({
      selection,
      home: liveHome,
      requestFamilies: list.request,
      openHomeCreation: () => navigation.navigate(routes.FAMILY_SETTINGS, { familyPK: null }),
    }),
  );
  useEffect(() => {
    void homes.getFamilyList();
    return homes.close;
  }, [homes]);
  useEffect(() => {
    if (isRestored) homes.selectionRestored();
  }, [homes, isRestored]);
  useFocusEffect(useCallback(() => homes.homeShown(shownID), [homes, shownID]));
  useEffect(() => {
    // Other screens need a home as well.
    if (shownID === null && !navigation.isFocused()) homes.homeShown(null);
  }, [homes, navigation, shownID]);
  useEffect(
    () =>
      UserWebsocket.getInstance().subscribeConnection(({ state }) =>
        homes.connectionChanged(state),
      ),
    [homes],
  );
  return { homes, families: list.data, shownID };
}

export type HomesModel = Pick<ReturnType<typeof useHomes>, 'homes' | 'families'>;
