import { View } from 'react-native';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { i18n } from '../../i18n/i18n';
import { panelText } from '../../i18n/panelText';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppRequestState } from '../../ui/state/AppRequestState';

/** Stands in place of the home until the panel may show one. */
export function PanelSetup() {
  const { theme } = useActiveTheme();
  const { status, storageReady, reload } = usePanelPolicy();
  const isLoading = status === 'loading' || status === 'ready';
  const reason = !storageReady
    ? panelText('storageError')
    : status === 'unavailable'
      ? panelText('unavailable')
      : i18n.t('requestState.errorMessage');
  return (
    <View style={{ flex: 1, justifyContent: 'center', backgroundColor: theme.background }}>
      {isLoading ? (
        <AppRequestState state="loading" message={panelText('loading')} />
      ) : (
        <AppRequestState
          state="error"
          title={panelText('accessUnavailable')}
          message={reason}
          onRetry={() => void reload?.()}
        />
      )}
    </View>
  );
}
