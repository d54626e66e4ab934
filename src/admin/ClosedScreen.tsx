import { useFamilyOperations, useFamilySelection } from '../core/selection/SelectedFamilyProvider';
import { AppRequestState } from '../ui/state/AppRequestState';
import { AppHeader } from '../ui/surface/AppHeader';
import { AppScreen } from '../ui/surface/AppScreen';

/**
 * Stands in place of a screen about the home while the home on the screen does not allow it: it is
 * another one, a right is gone, or it could not be read.
 */
export function ClosedScreen({ title }: { title: string }) {
  const { loadFamily } = useFamilyOperations();
  // After a reload of the page the home comes a moment later.
  const isLoading = useFamilySelection(
    ({ status }) => status === 'restoring' || status === 'switching',
  );
  const unread = useFamilySelection(({ status, requestedFamily, preferredFamily }) =>
    status === 'error' ? (requestedFamily ?? preferredFamily) : null,
  );
  return (
    <AppScreen>
      <AppHeader back title={title} />
      <AppRequestState
        state={isLoading ? 'loading' : unread ? 'error' : 'permission'}
        onRetry={unread ? () => void loadFamily(unread) : undefined}
      />
    </AppScreen>
  );
}
