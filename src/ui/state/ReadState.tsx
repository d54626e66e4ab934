import { i18n } from '../../i18n/i18n';
import { AppRequestState } from './AppRequestState';

/** What `useApiResource` returns. */
export interface Reading {
  data: unknown;
  permission: boolean;
  errorMessage: string | null;
  retry: () => Promise<unknown>;
}

interface Props {
  of: Reading;
  /** Among other content, and not in its place. */
  compact?: boolean;
}

/**
 * Says that something is still read from the service, or could not be. Above what was read before, it
 * says only that the latest reading failed.
 */
export function ReadState({ of: { data, permission, errorMessage, retry }, compact }: Props) {
  const isHeld = data !== null;
  if (isHeld && !errorMessage) return null;
  return (
    <AppRequestState
      compact={compact ?? isHeld}
      state={permission ? 'permission' : errorMessage ? 'error' : 'loading'}
      title={isHeld ? i18n.t('requestState.refreshFailed') : undefined}
      message={errorMessage}
      onRetry={errorMessage ? () => void retry() : undefined}
    />
  );
}
