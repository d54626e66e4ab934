import { StyleSheet, View } from 'react-native';
import { row, textStart } from '../../i18n/direction';
import { textTone, withAlpha } from '../../theme/color';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme, Tone } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { useAnnouncement } from '../../ui/accessibility/useAnnouncement';
import { AppIcon, type IconFamily, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';

interface Props {
  icon: IconName;
  iconType?: IconFamily;
  /** What the title is the value of. */
  label?: string;
  title: string;
  hint?: string;
  tone?: Tone;
  /** Read out at once when it appears. */
  alert?: boolean;
}

/** What matters most about a device now, across its dialog. */
export function DevicePanel({
  icon,
  iconType = 'MaterialCommunityIcons',
  label,
  title,
  hint,
  tone = 'accent',
  alert = false,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const color = theme[tone];
  useAnnouncement(alert ? [title, hint].join('. ') : null);
  return (
    <View
      role={alert ? 'alert' : undefined}
      style={[styles.panel, { backgroundColor: withAlpha(color, 0x1a) }]}
    >
      <AppIcon name={icon} type={iconType} size={28} color={color} />
      <View style={styles.texts}>
        {label ? <AppText style={styles.note}>{label}</AppText> : null}
        <AppText
          style={[
            styles.title,
            label ? styles.value : null,
            { color: textTone(theme.surfaceElevated, color) },
          ]}
        >
          {title}
        </AppText>
        {hint ? <AppText style={styles.note}>{hint}</AppText> : null}
      </View>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    panel: {
      padding: space.medium,
      gap: space.medium,
      flexDirection: row(),
      alignItems: 'center',
      borderRadius: radius.medium,
    },
    texts: { flex: 1 },
    title: { fontFamily: font.bold, fontSize: textSize.body, textAlign: textStart() },
    value: { fontSize: textSize.heading },
    note: {
      fontSize: textSize.small,
      color: textTone(theme.background, theme.textSecondary),
      textAlign: textStart(),
    },
  });
