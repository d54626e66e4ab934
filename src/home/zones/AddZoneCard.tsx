import { StyleSheet } from 'react-native';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';

export function AddZoneCard({ onPress }: { onPress: () => void }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const label = i18n.t('home.zoneCreate');
  return (
    <AppPressable accessibilityLabel={label} onPress={onPress} style={styles.card}>
      <AppIcon name="add" size={22} color={theme.accent} />
      <AppText style={styles.label}>{label}</AppText>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      minHeight: 56,
      marginTop: space.medium,
      padding: space.medium,
      borderRadius: radius.large,
      flexDirection: row(),
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.small,
      backgroundColor: withAlpha(theme.accent, 0x14),
    },
    label: { flexShrink: 1, fontSize: textSize.body, color: theme.accent },
  });
