import { type ReactElement, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ResourceId } from '../../core/model/types';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { matchesSearchText } from '../../i18n/searchText';
import { space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppFlatList } from '../../ui/lists/AppFlatList';
import type { GridLayout } from '../../ui/lists/responsiveGridLayout';
import { useListRefresh } from '../../ui/lists/useListRefresh';
import { ReadState, type Reading } from '../../ui/state/ReadState';
import type { IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { ProductsEmptyState } from './ProductsEmptyState';
import { ProductsSearchBar } from './ProductsSearchBar';

interface Props<Entry> {
  reading: Reading & { refreshing: boolean; cancel: () => void };
  entries: readonly Entry[];
  onRefresh: () => Promise<unknown>;
  layout: GridLayout;
  /** Space under the last row. */
  bottom: number;
  searchLabel: string;
  countText: (count: number) => string;
  /** When the catalogue has nothing here. */
  nothing: { iconName: IconName; title: string; hint: string };
  renderCard: (entry: Entry) => ReactElement;
}

/** A shelf of the catalogue: cards under a search field. */
export function CatalogueGrid<Entry extends { pk: ResourceId; name: string }>({
  reading,
  entries,
  onRefresh,
  layout: { columns, gap, outerInset },
  bottom,
  searchLabel,
  countText,
  nothing,
  renderCard,
}: Props<Entry>) {
  const styles = useThemedStyles(makeStyles);
  const [search, setSearch] = useState('');
  const found = entries.filter(({ name }) => matchesSearchText(name, search));
  const refreshProps = useListRefresh({ onRefresh, onCancel: reading.cancel });
  const isSearching = search.trim() !== '';
  return (
    <AppFlatList
      {...refreshProps}
      // A list keeps the number of columns that it began with.
      key={columns}
      data={found}
      numColumns={columns}
      keyExtractor={({ pk }) => String(pk)}
      renderItem={({ item }) => renderCard(item)}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="on-drag"
      columnWrapperStyle={columns > 1 && { gap, flexDirection: row() }}
      contentContainerStyle={{ paddingHorizontal: outerInset, paddingBottom: bottom }}
      style={styles.list}
      ListHeaderComponent={
        <View style={styles.header}>
          <ReadState of={reading} />
          <ProductsSearchBar value={search} onChangeText={setSearch} placeholder={searchLabel} />
          {entries.length > 0 ? (
            <AppText role="status" aria-live="polite" style={styles.count}>
              {countText(found.length)}
            </AppText>
          ) : null}
        </View>
      }
      ListEmptyComponent={
        reading.refreshing ? undefined : (
          <ProductsEmptyState
            {...(isSearching
              ? {
                  iconName: 'magnify-close',
                  title: i18n.t('products.noResultsTitle'),
                  hint: i18n.t('products.noResultsHint'),
                }
              : nothing)}
          />
        )
      }
    />
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    list: { width: '100%' },
    header: { paddingTop: space.tiny, paddingBottom: space.small },
    count: {
      paddingTop: space.small,
      paddingHorizontal: space.tiny,
      fontSize: textSize.small,
      color: theme.textSecondary,
    },
  });
