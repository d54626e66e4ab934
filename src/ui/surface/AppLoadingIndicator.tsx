import { StyleSheet, View } from 'react-native';
import { i18n } from '../../i18n/i18n';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppButtonSpinner } from '../buttons/AppButtonSpinner';

interface Props {
  visible?: boolean;
  color?: string;
  size?: number;
}

/** Veils the whole area of its parent while something there is under way. */
export function AppLoadingIndicator({ visible = false, color, size = 16 }: Props) {
  const { theme } = useActiveTheme();
  if (!visible) return null;
  return (
    <View role="status" aria-label={i18n.t('requestState.loadingTitle')} style={styles.cover}>
      <View style={[StyleSheet.absoluteFill, styles.veil, { backgroundColor: theme.background }]} />
      <AppButtonSpinner color={color ?? theme.accent} size={size} />
    </View>
  );
}

const styles = StyleSheet.create({
  cover: {
    ...StyleSheet.absoluteFill,
    zIndex: 1,
    alignItems: 'center',
    justifyContent: 'center',
  },
  veil: { opacity: 0.8 },
});
