import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { i18n } from '../../i18n/i18n';
import { touchSize } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppIconButton } from '../../ui/buttons/AppIconButton';

interface Props {
  /** Without it there is no menu, and no button. */
  onPress?: () => void;
  loading?: boolean;
}

export function DeviceCardMoreButton({ onPress, loading = false }: Props) {
  const { theme } = useActiveTheme();
  if (!onPress) return null;
  return (
    <View style={styles.box}>
      {loading ? (
        <ActivityIndicator size="small" color={theme.textSecondary} />
      ) : (
        <AppIconButton
          name="more-vert"
          size={20}
          color={theme.textSecondary}
          accessibilityLabel={i18n.t('home.deviceActionsTitle')}
          onPress={onPress}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { width: touchSize, height: touchSize, alignItems: 'center', justifyContent: 'center' },
});
