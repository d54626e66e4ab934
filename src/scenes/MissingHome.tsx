import { useFamilyOperations, useFamilySelection } from '../core/selection/SelectedFamilyProvider';
import { i18n } from '../i18n/i18n';
import { AppRequestState } from '../ui/state/AppRequestState';

/** Scenes belong to a home: why none is on the screen, and the way to load it again. */
export function MissingHome() {
  const { loadFamily } = useFamilyOperations();
  const status = useFamilySelection((selection) => selection.status);
  const wanted = useFamilySelection(
    ({ requestedFamily, preferredFamily }) => requestedFamily ?? preferredFamily,
  );
  const isLoading = status === 'restoring' || status === 'switching' || status === 'refreshing';
  const state = isLoading ? 'loading' : wanted ? 'error' : 'empty';
  return (
    <AppRequestState
      state={state}
      message={i18n.t(status === 'empty' ? 'home.noFamiliesHint' : 'scenes.familyRequired')}
      onRetry={wanted && !isLoading ? () => void loadFamily(wanted) : undefined}
    />
  );
}
