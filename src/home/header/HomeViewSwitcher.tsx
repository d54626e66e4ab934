import { StyleSheet, View } from 'react-native';
import { row } from '../../i18n/direction';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { elevation, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { groupProps } from '../../ui/accessibility/groupProps';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppIcon, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';
import type { HomeView } from '../homeViews';

const SEGMENTS: Record<HomeView, { label: PlainTextKey; icon: IconName }> = {
  zones: { label: 'home.viewZones', icon: 'grid-view' },
  devices: { label: 'home.viewDevices', icon: 'lightbulb' },
  floorPlan: { label: 'home.viewFloorPlan', icon: 'map' },
};

interface Props {
  views: readonly HomeView[];
  value: HomeView | null;
  onChange: (view: HomeView) => void;
}

export function HomeViewSwitcher({ views, value, onChange }: Props) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.frame}>
      <View {...groupProps('tablist', i18n.t('accessibility.homeView'))} style={styles.bar}>
        {views.map((view) => (
          <Segment
            key={view}
            view={view}
            selected={view === value}
            onPress={() => onChange(view)}
          />
        ))}
      </View>
    </View>
  );
}

interface SegmentProps {
  view: HomeView;
  selected: boolean;
  onPress: () => void;
}

function Segment({ view, selected, onPress }: SegmentProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  const color = selected ? theme.accent : theme.textSecondary;
  const label = i18n.t(SEGMENTS[view].label);
  return (
    <AppPressable
      role="tab"
      accessibilityLabel={label}
      accessibilityState={{ selected }}
      onPress={onPress}
      style={[styles.segment, large && styles.asWideAsItsWords, selected && styles.selected]}
    >
      {large ? null : <AppIcon name={SEGMENTS[view].icon} size={18} color={color} />}
      <AppText style={[styles.label, { color }]}>{label}</AppText>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    frame: {
      width: '100%',
      maxWidth: 760,
      paddingHorizontal: space.screen,
      paddingVertical: space.small,
    },
    bar: {
      ...elevation.card,
      padding: space.tiny,
      borderRadius: 16,
      flexDirection: row(),
      gap: space.tiny,
      backgroundColor: theme.surface,
    },
    segment: {
      flex: 1,
      minHeight: touchSize,
      paddingHorizontal: space.tiny,
      borderRadius: 12,
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.tiny + 2,
    },
    asWideAsItsWords: { flexBasis: 'auto' },
    selected: { backgroundColor: withAlpha(theme.accent, 0x14) },
    label: { flexShrink: 1, fontSize: textSize.note, lineHeight: 20, textAlign: 'center' },
  });
