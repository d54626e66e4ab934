import { sameID } from '../../core/model/records';
import type { FamilySummary } from '../../core/model/types';
import { showNotice } from '../../core/notices';
import { usePanelPolicy, type PanelPolicyContextValue } from '../../core/panel/panelContexts';
import { panelKey } from '../../core/panel/panelKey';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { featureAllowed, homeAllowed, rulesForHome } from '../../core/panel/policy';
import { useFamilySelection } from '../../core/selection/SelectedFamilyProvider';
import { shownFamilyID } from '../../core/selection/selection';
import { i18n } from '../../i18n/i18n';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { AppScreen } from '../../ui/surface/AppScreen';
import { EmptyState } from '../EmptyState';
import { HomePage } from '../HomePage';
import { HOME_VIEWS, type HomeView, VIEW_FLOOR_PLAN } from '../homeViews';
import { useHomeView } from '../useHomeView';
import { useShownHome } from '../useShownHome';

const viewKey = (familyID: string) => panelKey(`home_view.${familyID}`);

/** The one home that a wall panel shows, cut to what its administrator allows. */
export function PanelHome() {
  const policy = usePanelPolicy();
  const isReady = useFamilySelection(({ initialized }) => initialized);
  const { view, changeView } = useHomeView(useFamilySelection(shownFamilyID), viewKey);
  const isShown = useShownHome((home) => home !== null);
  const families = (policy.accessibleHomes ?? []).filter(({ pk }) =>
    homeAllowed(policy.config, pk),
  );
  const reload = async () => {
    const ok = (await policy.reload?.()) === true;
    // A panel without a home says itself what is wrong.
    if (!ok && panelRuntime.getSnapshot().status === 'ready') {
      showNotice({
        message: i18n.t('requestState.refreshFailed'),
        description: i18n.t('error.serverLoss'),
        type: 'danger',
      });
    }
    return { ok };
  };
  if (!isShown) {
    const target = families.find(({ pk }) => String(pk) === policy.config?.homeID) ?? families[0];
    return (
      <AppScreen loading={!isReady}>
        {isReady ? (
          <NoPanelHome target={target} onRetry={(home) => void switchHome(policy, home)} />
        ) : null}
      </AppScreen>
    );
  }
  return (
    <HomePage
      families={families}
      onSelectFamily={(home) => void switchHome(policy, home)}
      allowedViews={allowedViews(policy.config)}
      view={view}
      onChangeView={changeView}
      onRefresh={reload}
      onRefreshCancel={() => {}}
    />
  );
}

interface NoPanelHomeProps {
  target: FamilySummary | undefined;
  onRetry: (home: FamilySummary) => void;
}

function NoPanelHome({ target, onRetry }: NoPanelHomeProps) {
  if (!target) return <EmptyState icon="home" title={i18n.t('home.noFamiliesTitle')} />;
  return (
    <AppRequestState
      state="error"
      title={i18n.t('home.familySwitchFailedTitle')}
      message={i18n.t('home.familyLoadFailedMessage', { family: target.name })}
      onRetry={() => onRetry(target)}
    />
  );
}

/** Shows another home. If that fails for any reason, the present one stays on the wall. */
async function switchHome(policy: PanelPolicyContextValue, home: FamilySummary): Promise<void> {
  const { config, sessionGeneration = 0, policyGeneration = 0 } = policy;
  if (!homeAllowed(config, home.pk)) return;
  await policy
    .switchHome?.(String(home.pk), { sessionGeneration, policyGeneration })
    .catch(() => undefined);
  const { status, config: latest } = panelRuntime.getSnapshot();
  if (status !== 'ready' || sameID(latest?.homeID, home.pk)) return;
  showNotice({
    message: i18n.t('home.familySwitchFailedTitle'),
    description: i18n.t('home.familyLoadFailedMessage', { family: home.name }),
    type: 'danger',
  });
}

function allowedViews(config: PanelPolicyContextValue['config']): readonly HomeView[] {
  if (!config || !featureAllowed(config, 'devices')) return [];
  const showsAllRooms = rulesForHome(config).roomMode === 'all';
  // The plan shows the whole home.
  return HOME_VIEWS.filter((view) => view !== VIEW_FLOOR_PLAN || showsAllRooms);
}
