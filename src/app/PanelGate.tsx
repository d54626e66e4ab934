import { View } from 'react-native';
import { useActiveTheme } from '../theme/ThemeProvider';
import { AppRequestState } from '../ui/state/AppRequestState';

/** A wall panel shows no home before a local administrator has said what it may show. */
export function PanelGate() {
  const { theme } = useActiveTheme();
  return (
    <View style={{ flex: 1, justifyContent: 'center', backgroundColor: theme.background }}>
      <AppRequestState state="permission" />
    </View>
  );
}
