import { FlashList } from '@shopify/flash-list';
import { useEffect, useState, type ReactNode } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import type { ResourceId } from '../../core/model/types';
import { sameID } from '../../core/model/records';
import { DeviceCard } from '../../devices/card/DeviceCard';
import { row, textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { afterFrame } from '../../platform/idle';
import { font, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { type GridLayout, homeDeviceGridLayout } from '../../ui/lists/responsiveGridLayout';
import { Resting } from '../../ui/lists/Resting';
import { useListRefresh } from '../../ui/lists/useListRefresh';
import { useTabBarSpace } from '../../ui/tabChrome/TabChromeProvider';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { useShownHome } from '../useShownHome';
import { CategoryChips } from './CategoryChips';
import { type Category, countCategories, deviceRows, type DeviceRow } from './deviceRows';
import { useKeptPlace } from './useKeptPlace';

/** As many as a phone shows, with the name of the room. */
const FIRST_ROWS = 5;
/** Points that a filter takes, more or less. */
const FILTER = 130;
/** Points above and below the window within which rows are drawn before they are scrolled to. */
const AHEAD = 500;

interface Props {
  /** A new one replaces what was chosen. */
  initialFilter?: Category;
  /** The room to begin with. */
  zonePK?: ResourceId;
  /** Without it the list cannot be pulled. */
  onRefresh?: () => Promise<unknown>;
  onRefreshCancel?: () => void;
  /** Scrolls away with the devices, and so do the filters then. */
  header?: ReactNode;
}

/** All devices of the home, room by room. It is made anew for each home. */
export function HomeDevicesView({
  initialFilter,
  zonePK,
  onRefresh,
  onRefreshCancel,
  header,
}: Props) {
  const styles = useThemedStyles(makeStyles);
  const layout = homeDeviceGridLayout(useWindowDimensions().width);
  const [filter, setFilter] = useState(initialFilter ?? 'all');
  const [asked, setAsked] = useState(initialFilter);
  if (asked !== initialFilter) {
    setAsked(initialFilter);
    if (initialFilter) setFilter(initialFilter);
  }
  const covered = useTabBarSpace();
  const refreshProps = useListRefresh({ onRefresh, onCancel: onRefreshCancel });
  const list = useKeptPlace<DeviceRow>();
  // First what the window shows, then the rest: nobody waits for that.
  const [isOpen, setIsOpen] = useState(false);
  useEffect(() => afterFrame(() => setIsOpen(true)), []);
  const rows = useShownHome((home) =>
    deviceRows(home?.zones ?? [], filter, layout.columns, zonePK),
  );
  const counts = useShownHome((home) => countCategories(home?.zones ?? []));
  const first = rows.findIndex((item) => item.kind === 'room' && sameID(item.zonePK, zonePK));

  const top = (
    <View style={styles.top}>
      {header}
      <CategoryChips
        counts={isOpen ? counts : counts.slice(0, Math.ceil(layout.contentWidth / FILTER))}
        value={filter}
        onChange={setFilter}
        maxWidth={layout.contentWidth}
      />
    </View>
  );
  return (
    <View style={styles.view}>
      {header ? null : top}
      {rows.length === 0 ? (
        <ScrollView style={styles.list} contentContainerStyle={styles.fill}>
          {header ? top : null}
          <NoDevices />
        </ScrollView>
      ) : (
        <Resting>
          <FlashList
            {...refreshProps}
            ref={list}
            // A new key shows another choice from its top, but would also make filters in the list anew.
            key={header ? 'all' : filter}
            ListHeaderComponent={header ? top : null}
            data={rows}
            keyExtractor={({ key }) => key}
            getItemType={({ kind }) => kind}
            // A screenful is drawn and measured at once: the list would lay itself out anew for every two rows.
            drawDistance={isOpen ? AHEAD : 0}
            overrideProps={{ initialDrawBatchSize: FIRST_ROWS }}
            initialScrollIndex={first > 0 ? first : undefined}
            renderItem={({ item }) => <Row item={item} layout={layout} />}
            contentContainerStyle={{ paddingBottom: covered + 24 }}
            style={[styles.list, !isOpen && { marginBottom: covered }]}
          />
        </Resting>
      )}
    </View>
  );
}

interface RowProps {
  item: DeviceRow;
  layout: GridLayout;
}

function Row({ item, layout: { gap, itemWidth } }: RowProps) {
  const styles = useThemedStyles(makeStyles);
  if (item.kind === 'room') {
    return (
      <AppText role="heading" aria-level={2} style={styles.room}>
        {item.name}
      </AppText>
    );
  }
  if (item.kind === 'empty') {
    return <AppText style={styles.emptyRoom}>{i18n.t('home.noDevicesTitle')}</AppText>;
  }
  return (
    <View style={[styles.row, { gap, paddingBottom: gap }]}>
      {item.pks.map((pk) => (
        <View key={pk} style={{ width: itemWidth }}>
          <DeviceCard pk={pk} />
        </View>
      ))}
    </View>
  );
}

function NoDevices() {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.empty}>
      <AppIcon name="search-off" size={42} color={theme.textSecondary} />
      <AppText role="heading" aria-level={2} style={styles.emptyTitle}>
        {i18n.t('home.noDevicesTitle')}
      </AppText>
      <AppText style={styles.emptyHint}>{i18n.t('home.noDevicesHint')}</AppText>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    view: { flex: 1, width: '100%', alignItems: 'center', backgroundColor: theme.background },
    top: { width: '100%', alignItems: 'center' },
    list: { width: '100%' },
    fill: { flexGrow: 1 },
    room: {
      paddingHorizontal: space.medium,
      paddingVertical: space.small,
      fontFamily: font.bold,
      fontSize: textSize.note,
      color: theme.textSecondary,
      textAlign: textStart(),
    },
    row: { flexDirection: row(), paddingHorizontal: space.medium },
    emptyRoom: { padding: space.medium, color: theme.textSecondary, textAlign: textStart() },
    empty: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: space.huge },
    emptyTitle: { marginTop: space.medium, fontSize: textSize.body },
    emptyHint: {
      marginTop: 6,
      fontSize: textSize.small,
      color: theme.textSecondary,
      textAlign: 'center',
    },
  });
