import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { panelText } from '../../i18n/panelText';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { PanelSettingsScreen } from '../settings/PanelSettingsScreen';

/** Milliseconds within which a home is usually there. */
const USUAL_WAIT = 2_000;

/**
 * Stands in place of the home until the panel may show one. Settings would only flash up while all goes
 * well; once shown they stay, for the administrator may be at work there.
 */
export function SetupView() {
  const { theme } = useActiveTheme();
  const { status } = usePanelPolicy();
  const [isLong, setIsLong] = useState(false);
  const isLoading = status === 'loading';
  useEffect(() => {
    const timer = setTimeout(() => setIsLong(true), isLoading ? USUAL_WAIT : 0);
    return () => clearTimeout(timer);
  }, [isLoading]);
  if (isLong || !isLoading) return <PanelSettingsScreen setup />;
  return (
    <View style={{ flex: 1, backgroundColor: theme.background }}>
      <AppRequestState state="loading" message={panelText('loading')} />
    </View>
  );
}
