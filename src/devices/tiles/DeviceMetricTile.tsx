import { StyleSheet, View } from 'react-native';
import { ltrLayout } from '../../i18n/direction';
import { textTone, withAlpha } from '../../theme/color';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme, Tone } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIcon, type IconFamily, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';

export interface DeviceMetricTileProps {
  label: string;
  /** The output that was measured, where a device has several. It is read out, not shown. */
  of?: string;
  /** Already written, as a rule by `formatDeviceMetric`. */
  value: string;
  unit?: string;
  /** The small form has no room for it. */
  icon?: IconName;
  iconType?: IconFamily;
  compact?: boolean;
  /** Colours the value and the icon, where the reading is good or bad news. */
  tone?: Tone;
  labelLines?: number;
}

/** One reading of a device. */
export function DeviceMetricTile({
  label,
  of,
  value,
  unit,
  icon,
  iconType = 'MaterialCommunityIcons',
  compact = false,
  tone,
  labelLines = 2,
}: DeviceMetricTileProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const large = useLargeText();
  const color = tone && textTone(theme.background, theme[tone]);
  const written = [styles.value, compact && styles.smallValue, color ? { color } : null];
  return (
    <View
      accessible
      // A browser reads a label only on what has a role.
      role="group"
      aria-label={`${of ? `${of}, ${label}` : label}: ${unit ? `${value} ${unit}` : value}`}
      style={[styles.tile, compact ? styles.compact : styles.regular]}
    >
      {icon && !compact ? (
        <View style={styles.icon}>
          <AppIcon name={icon} type={iconType} size={20} color={theme[tone ?? 'accent']} />
        </View>
      ) : null}
      <AppText
        aria-hidden
        numberOfLines={large ? undefined : labelLines}
        style={[styles.label, compact && styles.smallLabel]}
      >
        {label}
      </AppText>
      <View aria-hidden style={styles.reading}>
        <AppText numberOfLines={large ? undefined : 3} style={written}>
          {value}
        </AppText>
        {unit ? <AppText style={[written, styles.unit]}>{unit}</AppText> : null}
      </View>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    tile: {
      flexGrow: 1,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.medium,
      // A press on a reading goes through to the card behind it, and opens it.
      pointerEvents: 'none',
    },
    regular: {
      minHeight: 76,
      padding: space.small,
      gap: space.tiny,
      backgroundColor: theme.background,
    },
    // Where a neighbour's label takes two lines, the values still stand side by side.
    compact: { minHeight: 48, paddingVertical: space.tiny, justifyContent: 'flex-end' },
    icon: {
      padding: space.tiny + 1,
      borderRadius: radius.small,
      backgroundColor: withAlpha(theme.accent, 0x1f),
    },
    label: { fontSize: textSize.small, color: theme.textSecondary, textAlign: 'center' },
    smallLabel: { fontSize: textSize.tiny, lineHeight: 16 },
    reading: {
      ...ltrLayout,
      maxWidth: '100%',
      flexDirection: 'row',
      alignItems: 'baseline',
      gap: 3,
    },
    value: { flexShrink: 1, fontFamily: font.bold, fontSize: textSize.body },
    smallValue: { fontSize: textSize.note, lineHeight: 19 },
    unit: { flexShrink: 0, fontFamily: font.regular, fontSize: textSize.tiny },
  });
