import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { routes } from '../../core/routes';
import { selectedFamilyStore } from '../../core/storage/selectedFamilyStore';
import { useCanOpen } from '../../core/useCanOpen';

/**
 * Android may end the app while somebody joins the network of a new device in the phone's settings.
 * Who comes back from there finds the set-up again.
 */
export function useReturnToSetup(): void {
  const navigation = useNavigation();
  const canSetUp = useCanOpen()(routes.PRODUCT_SETUP);
  useEffect(() => {
    if (!canSetUp) return;
    void selectedFamilyStore.getSetup().then((setup) => {
      if (!setup || !navigation.isFocused()) return;
      const { productPK, familyPK } = setup;
      navigation.navigate(routes.PRODUCT_SETUP, { productPK, familyPK });
    });
  }, [navigation, canSetUp]);
}
