import { View } from 'react-native';
import { useActiveTheme } from '../../theme/ThemeProvider';

export function AppListItemSeparator({ color }: { color?: string }) {
  const { theme } = useActiveTheme();
  return <View style={{ width: '100%', height: 1, backgroundColor: color ?? theme.divider }} />;
}
