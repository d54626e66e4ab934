import { StyleSheet, View } from 'react-native';
import { useActiveTheme } from '../../../theme/ThemeProvider';
import { AppIcon } from '../../text/AppIcon';
import { AppImageRounded } from '../../text/AppImageRounded';

/** A globe where the country has no picture. */
export function CountryFlag({ uri, size }: { uri?: string | null; size: number }) {
  const { theme } = useActiveTheme();
  if (uri)
    return <AppImageRounded uri={uri} size={size} borderWidth={1} borderColor={theme.border} />;
  const circle = { width: size, height: size, borderRadius: size / 2 };
  return (
    <View style={[styles.fallback, circle, { backgroundColor: theme.divider }]}>
      <AppIcon name="public" size={size * 0.62} />
    </View>
  );
}

const styles = StyleSheet.create({
  fallback: { alignItems: 'center', justifyContent: 'center' },
});
