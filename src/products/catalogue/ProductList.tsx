import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { StyleSheet, useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type RouteParams, routes } from '../../core/routes';
import { countText } from '../../i18n/countText';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { elevation, font, radius, space } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { productListGridLayout } from '../../ui/lists/responsiveGridLayout';
import { ReadState } from '../../ui/state/ReadState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';
import { CatalogueGrid } from './CatalogueGrid';
import { CataloguePicture } from './CataloguePicture';
import type { ProductSummary } from './catalogueRecords';
import { useCategoryName, useProducts } from './useCatalogue';

/** The products of one category. */
export function ProductList() {
  const { categoryPK } = useRoute<RouteProp<RouteParams, 'ProductList'>>().params;
  const layout = productListGridLayout(useWindowDimensions().width);
  const { bottom } = useSafeAreaInsets();
  const name = useCategoryName(categoryPK);
  const { reading, entries, request } = useProducts(categoryPK);
  return (
    <AppScreen>
      <AppHeader
        back
        title={name || i18n.t('products.productList')}
        style={{ maxWidth: layout.contentWidth }}
      />
      {entries ? (
        <CatalogueGrid
          reading={reading}
          entries={entries}
          onRefresh={request}
          layout={layout}
          bottom={bottom + 32}
          searchLabel={i18n.t('products.searchProducts')}
          countText={(count) => countText('products.productsCount', count)}
          nothing={{
            iconName: 'package-variant',
            title: i18n.t('products.noProductsTitle'),
            hint: i18n.t('products.noProductsHint'),
          }}
          renderCard={(product) => <ProductCard product={product} width={layout.itemWidth} />}
        />
      ) : (
        <ReadState of={reading} />
      )}
    </AppScreen>
  );
}

function ProductCard({ product, width }: { product: ProductSummary; width: number }) {
  const navigation = useNavigation();
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  const { pk, name, product_pic: picture } = product;
  return (
    <AppPressable
      accessibilityLabel={i18n.t('accessibility.openProduct', { name })}
      onPress={() => navigation.navigate(routes.PRODUCT_DETAIL, { productPK: pk })}
      pressedStyle={styles.pressed}
      style={[styles.card, { width }]}
    >
      <CataloguePicture uri={picture} size="100%" style={styles.picture} />
      <AppText numberOfLines={large ? undefined : 2} style={styles.name}>
        {name}
      </AppText>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      ...elevation.card,
      marginBottom: space.medium,
      padding: space.medium,
      borderWidth: 1,
      borderColor: theme.border,
      borderRadius: radius.large,
      flexDirection: row(),
      alignItems: 'center',
      gap: 14,
      backgroundColor: theme.surface,
    },
    pressed: { opacity: 0.82 },
    picture: { width: 64, height: 64, borderRadius: radius.medium },
    name: { flex: 1, fontSize: 14, fontFamily: font.bold },
  });
