import { useHomeAsOf } from '../core/family/useLiveHome';
import { useFamilyOperations, useFamilySelection } from '../core/selection/SelectedFamilyProvider';
import { isSameFamily } from '../core/selection/selection';
import { useStore } from '../core/shapes/useStore';
import { i18n } from '../i18n/i18n';
import { AppNotice } from '../ui/state/AppNotice';
import type { HomesModel } from './useHomes';

/** What could not be loaded while a home is on the screen, and a way to try again. */
export function HomeNotice({ homes }: Pick<HomesModel, 'homes'>) {
  const { failure } = useStore(homes);
  const { clearFamilySelectionError } = useFamilyOperations();
  const selectedFamily = useFamilySelection((selection) => selection.selectedFamily);
  const isEarlier = useHomeAsOf() !== null;
  const hasFailed = useFamilySelection(({ error }) => error !== null);
  // While a load is under way it says nothing, and need not be drawn.
  const requestedFamily = useFamilySelection((selection) =>
    selection.error === null ? null : selection.requestedFamily,
  );
  if (hasFailed && requestedFamily && !isSameFamily(requestedFamily, selectedFamily)) {
    return (
      <AppNotice
        title={i18n.t('home.familySwitchFailedTitle')}
        message={i18n.t('home.familySwitchFailedMessage', { family: requestedFamily.name })}
        onRetry={() => void homes.selectFamily(requestedFamily)}
        secondaryLabel={i18n.t('home.keepCurrentFamily')}
        onSecondaryPress={clearFamilySelectionError}
      />
    );
  }
  if (!hasFailed && !failure) return null;
  const retry = () => void (failure ? homes.getFamilyList() : homes.refreshSelected());
  if (isEarlier) {
    return (
      <AppNotice
        urgent
        title={i18n.t('startup.networkErrorTitle')}
        message={i18n.t('home.shownAsOfMessage')}
        onRetry={retry}
      />
    );
  }
  return (
    <AppNotice
      title={i18n.t('requestState.refreshFailed')}
      message={
        failure?.data.error ??
        i18n.t('home.familyLoadFailedMessage', { family: selectedFamily?.name ?? '' })
      }
      onRetry={retry}
    />
  );
}
