import { useNavigation } from '@react-navigation/native';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { routes } from '../../core/routes';
import { countText } from '../../i18n/countText';
import { i18n } from '../../i18n/i18n';
import { elevation, font, radius, space } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import {
  productCategoryGridLayout,
  productListGridLayout,
} from '../../ui/lists/responsiveGridLayout';
import { ReadState } from '../../ui/state/ReadState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { useTabBarSpace } from '../../ui/tabChrome/TabChromeProvider';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';
import { CatalogueGrid } from './CatalogueGrid';
import { CataloguePicture } from './CataloguePicture';
import type { ProductCategory } from './catalogueRecords';
import { useCategories } from './useCatalogue';

/** What can be added to a home: the way to a new device begins here. */
export function CategoryList() {
  const { width } = useWindowDimensions();
  const layout = useLargeText() ? productListGridLayout(width) : productCategoryGridLayout(width);
  const bottom = useTabBarSpace();
  const { reading, entries, request } = useCategories();
  return (
    <AppScreen>
      <AppHeader
        title={i18n.t('products.headerTitle')}
        subtitle={i18n.t('products.headerSubtitle')}
        style={{ maxWidth: layout.contentWidth }}
      />
      {entries ? (
        <CatalogueGrid
          reading={reading}
          entries={entries}
          onRefresh={request}
          layout={layout}
          bottom={bottom}
          searchLabel={i18n.t('products.searchCategories')}
          countText={(count) => countText('products.categoriesCount', count)}
          nothing={{
            iconName: 'shape-outline',
            title: i18n.t('products.noCategoriesTitle'),
            hint: i18n.t('products.noCategoriesHint'),
          }}
          renderCard={(category) => <CategoryCard category={category} width={layout.itemWidth} />}
        />
      ) : (
        <ReadState of={reading} />
      )}
    </AppScreen>
  );
}

function CategoryCard({ category, width }: { category: ProductCategory; width: number }) {
  const navigation = useNavigation();
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  const { pk, name, category_pic: picture } = category;
  return (
    <AppPressable
      accessibilityLabel={i18n.t('accessibility.openCategory', { name })}
      onPress={() => navigation.navigate(routes.PRODUCT_LIST, { categoryPK: pk })}
      pressedStyle={styles.pressed}
      style={[styles.card, { width }]}
    >
      <CataloguePicture uri={picture} style={styles.picture} />
      <View style={styles.footer}>
        <AppText numberOfLines={large ? undefined : 2} style={styles.name}>
          {name}
        </AppText>
      </View>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      ...elevation.card,
      marginBottom: space.medium,
      borderWidth: 1,
      borderColor: theme.border,
      borderRadius: radius.large,
      overflow: 'hidden',
      backgroundColor: theme.surface,
    },
    pressed: { opacity: 0.82 },
    picture: { width: '100%', aspectRatio: 1.1 },
    footer: {
      flexGrow: 1,
      justifyContent: 'center',
      padding: space.medium,
      borderTopWidth: 1,
      borderTopColor: theme.divider,
    },
    name: { fontSize: 14, fontFamily: font.bold, textAlign: 'center' },
  });
