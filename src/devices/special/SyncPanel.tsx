import { StyleSheet, View } from 'react-native';
import { font, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { useLasting } from '../../ui/state/useLasting';
import { AppIcon, type IconFamily, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { SmallAction } from './SmallAction';

interface Props {
  icon: IconName;
  iconType?: IconFamily;
  title: string;
  message: string;
  action: string;
  disabled?: boolean;
  onSync: () => void;
}

/** Stands in place of the controls while the device has not said how it stands. */
export function SyncPanel({ icon, iconType, title, message, action, disabled, onSync }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  // Shown only after a moment: most devices have answered by then.
  if (!useLasting(true)) return null;
  return (
    <View role="status" aria-live="polite" style={styles.panel}>
      <AppIcon name={icon} type={iconType} size={36} color={theme.warning} />
      <AppText style={styles.title}>{title}</AppText>
      <AppText style={styles.message}>{message}</AppText>
      <SmallAction label={action} disabled={disabled} onPress={onSync} />
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    panel: {
      width: '100%',
      maxWidth: 440,
      alignSelf: 'center',
      alignItems: 'center',
      gap: space.small,
      padding: space.huge,
    },
    title: { fontFamily: font.bold, textAlign: 'center' },
    message: {
      marginBottom: space.small,
      fontSize: textSize.note,
      color: theme.textSecondary,
      textAlign: 'center',
    },
  });
