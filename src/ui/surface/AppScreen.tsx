import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppLoadingIndicator } from './AppLoadingIndicator';

interface Props {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  loading?: boolean;
}

export function AppScreen({ children, style, loading = false }: Props) {
  const { theme } = useActiveTheme();
  const { top, left, right } = useSafeAreaInsets();
  return (
    <View
      role="main"
      style={[
        styles.page,
        {
          backgroundColor: theme.background,
          paddingTop: top,
          paddingLeft: left,
          paddingRight: right,
        },
      ]}
    >
      <View style={[styles.content, style]}>{children}</View>
      <AppLoadingIndicator visible={loading} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  content: { flex: 1, alignItems: 'center', justifyContent: 'flex-start' },
});
