import { Platform, StyleSheet } from 'react-native';
import { textStart } from '../../i18n/direction';
import { textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import type { IconName } from '../text/AppIcon';
import { AppText } from '../text/AppText';
import { SettingsRow } from './SettingsRow';

interface Props {
  icon?: IconName;
  label: string;
  description?: string;
  onPress: () => void;
  disabled?: boolean;
  /** Leads to something that cannot be taken back. */
  danger?: boolean;
}

/** One entry of a settings screen that leads somewhere. */
export function SettingsMenuRow({
  icon,
  label,
  description,
  onPress,
  disabled = false,
  danger = false,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const color = danger ? theme.danger : theme.accent;
  return (
    <SettingsRow
      icon={icon}
      color={color}
      // A browser has no hints: there it is named by all that stands in it.
      accessibilityLabel={Platform.OS === 'web' ? '' : label}
      accessibilityHint={description}
      disabled={disabled}
      onPress={onPress}
    >
      <AppText style={[styles.label, danger && { color }]}>{label}</AppText>
      {description ? <AppText style={styles.description}>{description}</AppText> : null}
    </SettingsRow>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    label: { fontSize: textSize.body, textAlign: textStart() },
    description: {
      fontSize: textSize.small,
      lineHeight: 18,
      color: theme.textSecondary,
      textAlign: textStart(),
    },
  });
