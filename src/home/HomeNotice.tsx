import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { useHomeAsOf } from '../core/family/useLiveHome';
import { showNotice } from '../core/notices';
import { useFamilyOperations, useFamilySelection } from '../core/selection/SelectedFamilyProvider';
import type { FamilyReference } from '../core/selection/selection';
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
  useTellElsewhere(missedFamily);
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

/** Behind another screen nobody sees the notice: the next press there would reach a device of the old home. */
function useTellElsewhere(missed: FamilyReference | null): void {
  const navigation = useNavigation();
  useEffect(() => {
    if (!missed || navigation.isFocused()) return;
    showNotice({
      type: 'danger',
      message: i18n.t('home.familySwitchFailedTitle'),
      description: i18n.t('home.familySwitchFailedMessage', { family: missed.name }),
    });
  }, [missed, navigation]);
}
