import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { ltrLayout, row, textStart } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { textTone, withAlpha } from '../../../theme/color';
import { font, radius, space, textSize, touchSize } from '../../../theme/measures';
import type { Theme, Tone } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppChip } from '../../../ui/buttons/AppChip';
import { AppPressable } from '../../../ui/buttons/AppPressable';
import { AppIcon } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import { useLargeText } from '../../../ui/text/useLargeText';
import type { CurtainFilter } from './createSoravelController';
import { ALL_CURTAINS, type CurtainBadge, curtainBadge, type PairedMasks } from './soravelModel';
import { curtainColumns, targetLabel } from './soravelView';

const FILTERS: readonly CurtainFilter[] = ['all', 'empty', 'partial', 'complete'];

interface Props {
  paired: PairedMasks;
  selected: number;
  onSelect: (target: number) => void;
  filter: CurtainFilter;
  /** Without it the filter still applies, but cannot be changed. */
  onFilter?: (filter: CurtainFilter) => void;
  /** The device does something: nothing else can be chosen meanwhile. */
  busy: boolean;
}

/** All curtains at once, or one of them. */
export function TargetsPane({ paired, selected, onSelect, filter, onFilter, busy }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { width } = useWindowDimensions();
  const columns = useLargeText() ? 2 : curtainColumns(width);
  const isAll = selected === ALL_CURTAINS;
  const curtains = paired
    .map((mask, at) => ({ number: at + 1, badge: curtainBadge(mask) }))
    .filter(({ badge }) => filter === 'all' || badge === filter);
  return (
    <View style={styles.pane}>
      <AppPressable
        accessibilityLabel=""
        accessibilityState={{ selected: isAll }}
        disabled={busy}
        onPress={() => onSelect(ALL_CURTAINS)}
        style={[styles.all, isAll && styles.selected, busy && styles.busy]}
      >
        <AppIcon name="select-all" size={24} color={isAll ? theme.accent : theme.textSecondary} />
        <View style={styles.texts}>
          <AppText style={styles.title}>{i18n.t('soravel.allCurtains')}</AppText>
          <AppText style={styles.hint}>{i18n.t('soravel.allCurtainsHint')}</AppText>
        </View>
      </AppPressable>
      {onFilter ? (
        <View style={styles.filters}>
          {FILTERS.map((name) => (
            <AppChip
              key={name}
              label={i18n.t(`soravel.filter_${name}`)}
              active={name === filter}
              disabled={busy}
              onPress={() => onFilter(name)}
              style={styles.filter}
            />
          ))}
        </View>
      ) : null}
      <ScrollView style={styles.scroll} contentContainerStyle={styles.grid}>
        {curtains.map(({ number, badge }) => (
          <View key={number} style={[styles.cell, { width: `${100 / columns}%` }]}>
            <CurtainCell
              {...{ number, badge, busy }}
              selected={number === selected}
              onPress={() => onSelect(number)}
            />
          </View>
        ))}
        {curtains.length === 0 ? (
          <AppText style={styles.empty}>{i18n.t('soravel.noFilterResults')}</AppText>
        ) : null}
      </ScrollView>
    </View>
  );
}

const TONES: Readonly<Record<CurtainBadge, Tone>> = {
  empty: 'textSecondary',
  partial: 'warning',
  complete: 'success',
};

interface CellProps {
  number: number;
  badge: CurtainBadge;
  selected: boolean;
  busy: boolean;
  onPress: () => void;
}

function CurtainCell({ number, badge, selected, busy, onPress }: CellProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const color = theme[TONES[badge]];
  return (
    <AppPressable
      accessibilityLabel=""
      accessibilityState={{ selected }}
      disabled={busy}
      onPress={onPress}
      style={[styles.curtain, selected && styles.selected, busy && styles.busy]}
    >
      <AppText numberOfLines={2} style={styles.name}>
        {targetLabel(number)}
      </AppText>
      <View style={styles.badge}>
        <View style={[styles.dot, { backgroundColor: color }]} />
        <AppText style={[styles.state, { color: textTone(theme.background, color) }]}>
          {i18n.t(`soravel.badge_${badge}`)}
        </AppText>
      </View>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    pane: { flex: 1, minHeight: 0, gap: space.small },
    all: {
      minHeight: 56,
      paddingHorizontal: space.medium,
      paddingVertical: space.small,
      borderWidth: 1.5,
      borderColor: 'transparent',
      borderRadius: radius.medium,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      backgroundColor: theme.background,
    },
    selected: { borderColor: theme.accent, backgroundColor: withAlpha(theme.accent, 0x14) },
    busy: { opacity: 0.55 },
    texts: { flex: 1 },
    title: { fontFamily: font.bold, fontSize: textSize.note, textAlign: textStart() },
    hint: { fontSize: textSize.tiny, color: theme.textSecondary, textAlign: textStart() },
    filters: { flexDirection: row(), flexWrap: 'wrap', gap: space.tiny },
    filter: { flexGrow: 1, paddingHorizontal: space.tiny, justifyContent: 'center' },
    scroll: { flex: 1 },
    // As on the wall: the first curtain stands on the left in Persian, too.
    grid: { ...ltrLayout, flexDirection: 'row', flexWrap: 'wrap', margin: -2 },
    cell: { padding: 2 },
    curtain: {
      minHeight: touchSize + 12,
      padding: space.tiny,
      borderWidth: 1.5,
      borderColor: 'transparent',
      borderRadius: radius.medium,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.background,
    },
    name: { fontSize: textSize.small, textAlign: 'center' },
    badge: { flexDirection: row(), alignItems: 'center', gap: space.tiny },
    dot: { width: 6, height: 6, borderRadius: 3 },
    state: { fontSize: textSize.tiny },
    empty: {
      width: '100%',
      padding: space.large,
      fontSize: textSize.note,
      color: theme.textSecondary,
      textAlign: 'center',
    },
  });
