import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { type ComponentRef, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelectedFamily } from '../../core/family/useLiveHome';
import type { FamilySelectionStatus, ResourceId } from '../../core/model/types';
import { type RouteParams, routes } from '../../core/routes';
import {
  useFamilyOperations,
  useFamilySelection,
} from '../../core/selection/SelectedFamilyProvider';
import { useStore } from '../../core/shapes/useStore';
import { useCanOpen } from '../../core/useCanOpen';
import { row } from '../../i18n/direction';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { font, radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { groupProps } from '../../ui/accessibility/groupProps';
import { useReducedMotion } from '../../ui/accessibility/useReducedMotion';
import { AppButton } from '../../ui/buttons/AppButton';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { cappedContentWidth, PRODUCT_DETAIL_MAX_WIDTH } from '../../ui/lists/responsiveGridLayout';
import { ReadState } from '../../ui/state/ReadState';
import { AppHeader } from '../../ui/surface/AppHeader';
import { AppScreen } from '../../ui/surface/AppScreen';
import { AppText } from '../../ui/text/AppText';
import { CataloguePicture } from './CataloguePicture';
import type { ProductDetailRecord, ProductSummary } from './catalogueRecords';
import { keptProducts } from './keptCatalogue';
import { DescriptionCard, SECTION_LABELS, sectionsOf, TutorialCard } from './ProductSections';
import { createSectionScroll, type SectionKey, spaceBelow } from './sectionScroll';
import { useProductDetail } from './useCatalogue';

const FOOTER = 100;

export function ProductDetail() {
  const { productPK } = useRoute<RouteProp<RouteParams, 'ProductDetail'>>().params;
  const maxWidth = cappedContentWidth(useWindowDimensions().width, PRODUCT_DETAIL_MAX_WIDTH);
  const { product, reading } = useProductDetail(productPK);
  const { home, obstacle } = useHomeToAddTo();
  // The list has read the name and the picture: they are shown until the rest is there.
  const [listed] = useState(() => keptProducts.find(productPK));
  const summary = product ?? listed;
  return (
    <AppScreen>
      <AppHeader
        back
        title={summary?.name || i18n.t('products.productDetail')}
        style={{ maxWidth }}
      />
      {product ? (
        <ProductPage
          product={product}
          maxWidth={maxWidth}
          obstacle={obstacle}
          footer={home ? FOOTER : space.large}
        />
      ) : (
        <>
          {summary ? <ProductHero product={summary} maxWidth={maxWidth} /> : null}
          <ReadState of={reading} />
        </>
      )}
      {product && home ? <AddDeviceFooter productPK={productPK} home={home} /> : null}
    </AppScreen>
  );
}

interface HomeToAddTo {
  pk: ResourceId;
  /** Its rights are read anew. */
  isRefreshing: boolean;
}

/** For somebody who sees no home. While one is loading there is nothing to say. */
const WITHOUT_HOME: Partial<Record<FamilySelectionStatus, PlainTextKey>> = {
  empty: 'home.noFamiliesHint',
  error: 'products.registrationFamilyRequired',
};

/** The selected home, if the user may change it; else why it cannot get a device. */
function useHomeToAddTo(): { home?: HomeToAddTo; obstacle?: PlainTextKey } {
  const canOpen = useCanOpen();
  const { refreshSelectedFamily, cancelFamilyRequest } = useFamilyOperations();
  const status = useFamilySelection((selection) => selection.status);
  const pk = useSelectedFamily((family) => family?.pk ?? null);
  const canEdit = useSelectedFamily((family) => family?.permission?.edit === true);
  useEffect(() => {
    if (pk === null) return;
    void refreshSelectedFamily();
    return cancelFamilyRequest;
  }, [pk, refreshSelectedFamily, cancelFamilyRequest]);
  const isRefreshing = status === 'refreshing';
  const isShown = isRefreshing || status === 'ready';
  if (!canOpen(routes.PRODUCT_SETUP)) return {};
  if (pk === null || !isShown) return { obstacle: WITHOUT_HOME[status] };
  return canEdit ? { home: { pk, isRefreshing } } : { obstacle: 'products.forbiddenAdvice' };
}

interface HeroProps {
  product: ProductSummary;
  maxWidth: number;
  /** Why the product cannot be added. */
  obstacle?: PlainTextKey;
}

function ProductHero({ product, maxWidth, obstacle }: HeroProps) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={[styles.hero, { maxWidth }]}>
      <CataloguePicture uri={product.product_pic} size="70%" style={styles.picture} />
      <AppText style={styles.name}>{product.name}</AppText>
      {obstacle ? <AppText style={styles.obstacle}>{i18n.t(obstacle)}</AppText> : null}
    </View>
  );
}

interface PageProps extends HeroProps {
  product: ProductDetailRecord;
  /** The room that the add button needs. */
  footer: number;
}

function ProductPage({ product, maxWidth, obstacle, footer }: PageProps) {
  const styles = useThemedStyles(makeStyles);
  const page = useRef<ComponentRef<typeof ScrollView>>(null);
  const animated = !useReducedMotion();
  const { bottom } = useSafeAreaInsets();
  const [scroll] = useState(createSectionScroll);
  const state = useStore(scroll);
  const sections = sectionsOf(product);
  useLayoutEffect(() => scroll.setSections(sections), [scroll, sections]);

  function scrollToSection(key: SectionKey) {
    const y = scroll.choose(key);
    if (y !== null) page.current?.scrollTo({ y, animated });
  }

  return (
    <ScrollView
      ref={page}
      showsVerticalScrollIndicator={false}
      stickyHeaderIndices={[1]}
      scrollEventThrottle={16}
      onLayout={({ nativeEvent }) => scroll.measureViewport(nativeEvent.layout.height)}
      onScroll={({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) =>
        scroll.handleScroll({
          offset: contentOffset.y,
          viewport: layoutMeasurement.height,
          content: contentSize.height,
        })
      }
      onScrollBeginDrag={scroll.releaseScrollLock}
      onMomentumScrollEnd={scroll.releaseScrollLock}
      style={styles.page}
      contentContainerStyle={[styles.content, { maxWidth }]}
    >
      <ProductHero {...{ product, maxWidth, obstacle }} />
      <View onLayout={({ nativeEvent }) => scroll.measureChips(nativeEvent.layout.height)}>
        {sections.length > 0 ? (
          <SectionChips
            label={product.name || i18n.t('accessibility.chooseOption')}
            sections={sections}
            selected={state.selected}
            onChoose={scrollToSection}
          />
        ) : null}
      </View>
      {sections.map((key) => (
        <View
          {...groupProps('tabpanel', i18n.t(SECTION_LABELS[key]))}
          key={key}
          onLayout={({ nativeEvent }) => scroll.measureSection(key, nativeEvent.layout)}
          style={styles.section}
        >
          {key === 'description' ? (
            <DescriptionCard product={product} />
          ) : (
            <TutorialCard product={product} />
          )}
        </View>
      ))}
      <View style={{ height: spaceBelow(state, sections.length, footer + bottom) }} />
    </ScrollView>
  );
}

interface ChipsProps {
  label: string;
  sections: readonly SectionKey[];
  selected: SectionKey;
  onChoose: (key: SectionKey) => void;
}

function SectionChips({ label, sections, selected, onChoose }: ChipsProps) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View {...groupProps('tablist', label)} style={styles.chips}>
      {sections.map((key) => {
        const isSelected = key === selected;
        const name = i18n.t(SECTION_LABELS[key]);
        return (
          <AppPressable
            key={key}
            role="tab"
            accessibilityLabel={name}
            accessibilityState={{ selected: isSelected }}
            onPress={() => onChoose(key)}
            style={[styles.chip, isSelected && styles.selectedChip]}
          >
            <AppText numberOfLines={1} style={[styles.label, isSelected && styles.selectedLabel]}>
              {name}
            </AppText>
          </AppPressable>
        );
      })}
    </View>
  );
}

function AddDeviceFooter({ productPK, home }: { productPK: ResourceId; home: HomeToAddTo }) {
  const navigation = useNavigation();
  const styles = useThemedStyles(makeStyles);
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.footer, { paddingBottom: space.small + bottom }]}>
      <AppButton
        title={i18n.t('products.addDevice')}
        loading={home.isRefreshing}
        onPress={() => navigation.navigate(routes.PRODUCT_SETUP, { productPK, familyPK: home.pk })}
        style={styles.add}
      />
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    page: { width: '100%' },
    content: { width: '100%', alignSelf: 'center' },
    hero: { width: '100%', alignSelf: 'center', paddingHorizontal: space.screen },
    picture: { width: '100%', height: 220, borderRadius: radius.large },
    name: {
      marginTop: space.large,
      fontSize: textSize.heading,
      lineHeight: 32,
      fontFamily: font.bold,
    },
    obstacle: { marginTop: space.small, lineHeight: 24, color: theme.textSecondary },
    chips: {
      flexDirection: row(),
      flexWrap: 'wrap',
      gap: space.small,
      paddingHorizontal: space.screen,
      paddingVertical: space.medium,
      backgroundColor: theme.background,
    },
    chip: {
      flexShrink: 1,
      minHeight: touchSize,
      paddingHorizontal: 20,
      borderRadius: radius.round,
      justifyContent: 'center',
      backgroundColor: theme.surface,
    },
    selectedChip: { backgroundColor: theme.accent },
    label: { fontSize: textSize.note },
    selectedLabel: { color: theme.onAccent },
    section: { paddingHorizontal: space.screen, paddingBottom: space.large },
    footer: {
      position: 'absolute',
      left: 0,
      right: 0,
      bottom: 0,
      paddingHorizontal: space.screen,
      paddingTop: space.small,
      borderTopWidth: 1,
      borderTopColor: theme.border,
      alignItems: 'center',
      backgroundColor: theme.surface,
    },
    add: { maxWidth: 760 },
  });
