import { panelText, type PanelTextKey } from '../../../i18n/panelText';
import { AppRequestState } from '../../../ui/state/AppRequestState';
import type { Reading } from './createPanelAccessDraft';

interface Props {
  of: Reading<unknown>;
  /** Why it could not be read. */
  failure: PanelTextKey;
  onRetry: () => void;
}

/** Stands where something that is read for the administrator has not arrived. */
export function ReadingState({ of: { state }, failure, onRetry }: Props) {
  if (state === 'idle' || state === 'ready') return null;
  if (state === 'loading') return <AppRequestState compact message={panelText('loading')} />;
  return <AppRequestState compact state={state} message={panelText(failure)} onRetry={onRetry} />;
}
