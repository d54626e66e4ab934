import { StyleSheet, View } from 'react-native';
import { row, select } from '../../../i18n/direction';
import { withAlpha } from '../../../theme/color';
import { font, radius, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppPressable } from '../../../ui/buttons/AppPressable';
import { AppIcon, type IconFamily, type IconName } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';

interface Props {
  icon: IconName;
  iconType?: IconFamily;
  title: string;
  description?: string;
  /** It cannot be chosen, and a press says why. */
  isRefused?: boolean;
  onPress: () => void;
}

/** One thing to choose in a sheet. */
export function SheetRow({
  icon,
  iconType,
  title,
  description,
  isRefused = false,
  onPress,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const color = isRefused ? theme.textSecondary : theme.accent;
  return (
    <AppPressable
      // A button that is disabled hears no press in a browser.
      role="menuitem"
      // Without a label of its own the row is read out with all that stands in it.
      accessibilityLabel=""
      accessibilityState={{ disabled: isRefused }}
      onPress={onPress}
      insetFocus
      style={[styles.row, isRefused && styles.refused]}
    >
      <View style={[styles.icon, { backgroundColor: withAlpha(color, 0x1a) }]}>
        <AppIcon name={icon} type={iconType} size={22} color={color} />
      </View>
      <View style={styles.texts}>
        <AppText style={[styles.title, isRefused && { color }]}>{title}</AppText>
        {description ? <AppText style={styles.description}>{description}</AppText> : null}
      </View>
      {isRefused ? (
        <AppIcon name="info-outline" size={20} color={theme.warning} />
      ) : (
        <AppIcon name={select('chevron-left', 'chevron-right')} size={22} />
      )}
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    row: {
      minHeight: 64,
      padding: space.small,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      borderRadius: radius.medium,
    },
    refused: { opacity: 0.6 },
    icon: {
      width: 44,
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 22,
    },
    texts: { flex: 1 },
    title: { lineHeight: 24, fontFamily: font.bold },
    description: { fontSize: textSize.note, lineHeight: 20, color: theme.textSecondary },
  });
