import { panelText } from '../../i18n/panelText';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { usePanel } from './usePanel';

/** Why the panel shows no home, and the way on. */
export function SetupState() {
  const panel = usePanel();
  const { status, storageReady } = panel;
  if (status === 'ready') return null;
  if (status === 'loading') return <AppRequestState compact message={panelText('loading')} />;
  const reason = status === 'unavailable' ? 'unavailable' : 'unreachable';
  return (
    <AppRequestState
      compact
      state="error"
      title={panelText('accessUnavailable')}
      message={panelText(storageReady ? reason : 'storageError')}
      onRetry={() => void panel.reload()}
    />
  );
}
