import { useFamilyOperations, useFamilySelection } from '../core/selection/SelectedFamilyProvider';
import { i18n } from '../i18n/i18n';
import { AppRequestState } from '../ui/state/AppRequestState';
import { AppHeader } from '../ui/surface/AppHeader';
import { AppScreen } from '../ui/surface/AppScreen';

/**
 * Stands in place of a screen about the home while the home on the screen does not allow it: it is
 * another one, a right is gone, or it could not be read.
 */
export function ClosedScreen({ title, isGone = false }: { title: string; isGone?: boolean }) {
  const { loadFamily } = useFamilyOperations();
  // After a reload of the page the home comes a moment later.
  const isLoading = useFamilySelection(
    ({ status }) => status === 'restoring' || status === 'switching',
  );
  const unread = useFamilySelection(({ status, requestedFamily, preferredFamily }) =>
    status === 'error' ? (requestedFamily ?? preferredFamily) : null,
  );
  const state = isLoading ? 'loading' : unread ? 'error' : 'permission';
  return (
    <AppScreen>
      <AppHeader back title={title} />
      <AppRequestState
        state={state}
        message={isGone && state === 'permission' ? i18n.t('error.gone') : undefined}
        onRetry={unread ? () => void loadFamily(unread) : undefined}
      />
    </AppScreen>
  );
}
