import { useHomeAsOf } from '../core/family/useLiveHome';
import { useFamilyOperations, useFamilySelection } from '../core/selection/SelectedFamilyProvider';
import { useStore } from '../core/shapes/useStore';
import { i18n } from '../i18n/i18n';
import { AppNotice } from '../ui/state/AppNotice';
import type { HomesModel } from './useHomes';

/** What could not be loaded while a home is on the screen, and a way to try again. */
export function HomeNotice({ homes }: Pick<HomesModel, 'homes'>) {
  const { failure } = useStore(homes);
  const { clearFamilySelectionError } = useFamilyOperations();
  const selectedFamily = useFamilySelection((selection) => selection.selectedFamily);
  const missedFamily = useFamilySelection((selection) => selection.missedFamily);
  const isEarlier = useHomeAsOf() !== null;
  const hasFailed = useFamilySelection(({ error }) => error !== null);
  if (missedFamily) {
    return (
      <AppNotice
        title={i18n.t('home.familySwitchFailedTitle')}
        message={i18n.t('home.familySwitchFailedMessage', { family: missedFamily.name })}
        onRetry={() => void homes.selectFamily(missedFamily)}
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
