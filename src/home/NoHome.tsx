import { useNavigation } from '@react-navigation/native';
import { routes } from '../core/routes';
import { useFamilySelection } from '../core/selection/SelectedFamilyProvider';
import { useCanOpen } from '../core/useCanOpen';
import { useStore } from '../core/shapes/useStore';
import { i18n } from '../i18n/i18n';
import { AppRequestState } from '../ui/state/AppRequestState';
import { EmptyState } from './EmptyState';
import type { HomesModel } from './useHomes';

/** Why there is no home on the screen, and what can be done about it. */
export function NoHome({ homes, families }: HomesModel) {
  const { failure } = useStore(homes);
  const wanted = useFamilySelection(
    ({ requestedFamily, preferredFamily }) => requestedFamily ?? preferredFamily,
  );
  const isSwitching = useFamilySelection(
    ({ status, error }) => status === 'switching' && error === null,
  );
  if (failure) {
    return (
      <AppRequestState
        state={failure.status === 403 ? 'permission' : 'error'}
        message={failure.data.error}
        onRetry={() => void homes.getFamilyList()}
      />
    );
  }
  const target = wanted ?? families?.[0];
  if (!target || !families?.length) return <NoFamilies />;
  const family = target.name;
  if (isSwitching) {
    return (
      <AppRequestState
        state="loading"
        title={i18n.t('home.familySwitchingTitle')}
        message={i18n.t('home.familySwitchingMessage', { family })}
      />
    );
  }
  return (
    <AppRequestState
      state="error"
      title={i18n.t('home.familySwitchFailedTitle')}
      message={i18n.t('home.familyLoadFailedMessage', { family })}
      onRetry={() => void homes.selectFamily(target)}
    />
  );
}

function NoFamilies() {
  const navigation = useNavigation();
  const canOpen = useCanOpen();
  return (
    <EmptyState
      icon="home"
      title={i18n.t('home.noFamiliesTitle')}
      ctaLabel={canOpen(routes.FAMILY_SETTINGS) ? i18n.t('home.noFamiliesCTA') : undefined}
      onPress={() => navigation.navigate(routes.FAMILY_SETTINGS, { familyPK: null })}
    />
  );
}
