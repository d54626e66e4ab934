import { StyleSheet, View } from 'react-native';
import { row, textStart } from '../../i18n/direction';
import { space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppIcon, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';

interface Props {
  message: string;
  warning?: boolean;
  icon?: IconName;
}

/** What a settings screen tells beside its rows: a success, an explanation or a warning. */
export function SettingsNotice({ message, warning = false, icon = 'info-outline' }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.notice}>
      <AppIcon name={icon} size={19} color={warning ? theme.warning : theme.textSecondary} />
      <AppText aria-live="polite" style={styles.message}>
        {message}
      </AppText>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    notice: {
      padding: space.medium,
      borderRadius: 10,
      flexDirection: row(),
      alignItems: 'flex-start',
      gap: space.small,
      backgroundColor: theme.background,
    },
    message: {
      flex: 1,
      fontSize: textSize.note,
      lineHeight: 20,
      color: theme.textSecondary,
      textAlign: textStart(),
    },
  });
