import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import type { RouteParams } from '../../core/routes';
import { selectedFamilyStore } from '../../core/storage/selectedFamilyStore';
import { useOwnHome } from '../../home/useOwnHome';
import { i18n } from '../../i18n/i18n';
import { ReadState } from '../../ui/state/ReadState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { useProductDetail } from '../catalogue/useCatalogue';
import { type BegunSetup, readBegunSetup } from './begunSetup';
import { RegistrationWizard } from './RegistrationWizard';

/** Leads a new device of one kind into the home. */
export function ProductSetup() {
  const { params } = useRoute<RouteProp<RouteParams, 'ProductSetup'>>();
  useOwnHome(params.familyPK);
  const begun = useBegunSetup(params);
  const { product: read, reading } = useProductDetail(params.productPK);
  const product = begun?.product ?? read;
  return (
    <AppScreen>
      <AppHeader back title={product?.name || i18n.t('products.addDevice')} />
      {begun === undefined ? null : product ? (
        <RegistrationWizard productDetail={product} begun={begun?.progress} {...params} />
      ) : (
        <ReadState of={reading} />
      )}
    </AppScreen>
  );
}

/** Undefined until it is known whether there is one. */
function useBegunSetup(params: RouteParams['ProductSetup']): BegunSetup | null | undefined {
  const navigation = useNavigation();
  const [begun, setBegun] = useState<BegunSetup | null>();
  const [asked] = useState(params);
  useEffect(() => void readBegunSetup(asked).then(setBegun), [asked]);
  // Whoever leaves gives it up. An app that is ended says no farewell.
  useEffect(
    () => navigation.addListener('beforeRemove', () => void selectedFamilyStore.removeSetup()),
    [navigation],
  );
  return begun;
}
