import { type RouteProp, useRoute } from '@react-navigation/native';
import type { RouteParams } from '../../core/routes';
import { i18n } from '../../i18n/i18n';
import { ReadState } from '../../ui/state/ReadState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { useProductDetail } from '../catalogue/useCatalogue';
import { RegistrationWizard } from './RegistrationWizard';

/** Leads a new device of one kind into the home. */
export function ProductSetup() {
  const { productPK, familyPK } = useRoute<RouteProp<RouteParams, 'ProductSetup'>>().params;
  const { product, reading } = useProductDetail(productPK);
  return (
    <AppScreen>
      <AppHeader back title={product?.name || i18n.t('products.addDevice')} />
      {product ? (
        <RegistrationWizard productDetail={product} familyPK={familyPK} />
      ) : (
        <ReadState of={reading} />
      )}
    </AppScreen>
  );
}
