import { ActivityIndicator, StyleSheet } from 'react-native';
import { i18n } from '../../i18n/i18n';
import { touchSize } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppIcon } from '../../ui/text/AppIcon';

interface Props {
  /** Without it there is no menu, and no button. */
  onPress?: () => void;
  loading?: boolean;
}

export function DeviceCardMoreButton({ onPress, loading = false }: Props) {
  const { theme } = useActiveTheme();
  if (!onPress) return null;
  return (
    <AppPressable
      accessibilityLabel={i18n.t('home.deviceActionsTitle')}
      busy={loading}
      onPress={onPress}
      style={styles.button}
    >
      {loading ? (
        <ActivityIndicator size="small" color={theme.textSecondary} />
      ) : (
        <AppIcon name="more-vert" size={20} color={theme.textSecondary} />
      )}
    </AppPressable>
  );
}

const styles = StyleSheet.create({
  button: {
    width: touchSize,
    height: touchSize,
    borderRadius: touchSize / 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
