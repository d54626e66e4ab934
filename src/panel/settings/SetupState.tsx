import { panelText, type PanelTextKey } from '../../i18n/panelText';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { RecoveryHelp } from './RecoveryHelp';
import { usePanel } from './usePanel';

/** Why the panel shows no home, and the way on. */
export function SetupState() {
  const panel = usePanel();
  const { status, storageReady, rulesUnreadable } = panel;
  if (status === 'ready') return null;
  if (status === 'loading') return <AppRequestState compact message={panelText('loading')} />;
  let reason: PanelTextKey = status === 'unavailable' ? 'unavailable' : 'unreachable';
  if (rulesUnreadable) reason = 'rulesUnreadable';
  if (!storageReady) reason = 'storageError';
  return (
    <>
      <AppRequestState
        compact
        state="error"
        title={panelText('accessUnavailable')}
        message={panelText(reason)}
        onRetry={() => void panel.reload()}
      />
      {/* Without storage nobody gets to the form of the PIN, where this help stands otherwise. */}
      {storageReady ? null : <RecoveryHelp />}
    </>
  );
}
