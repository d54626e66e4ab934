import type { FamilySummary } from '../core/model/types';
import { SHOW_MOCK_DEVICE_CARDS } from '../core/flags';
import { usePanelPolicy } from '../core/panel/panelContexts';
import { routes } from '../core/routes';
import { useFamilyOperations, useFamilySelection } from '../core/selection/SelectedFamilyProvider';
import { useStore } from '../core/shapes/useStore';
import { useCanOpen } from '../core/useCanOpen';
import { i18n } from '../i18n/i18n';
import { AppScreen } from '../ui/surface/AppScreen';
import { CREATE_HOME_PK } from './createHomes';
import { DemoHome } from './DemoHome';
import { HomeNotice } from './HomeNotice';
import { HomePage } from './HomePage';
import { NoHome } from './NoHome';
import { PanelHome } from './panel/PanelHome';
import { useHomes } from './useHomes';
import { useHomeView } from './useHomeView';

const viewKey = (familyID: string) => `home_view_${familyID}`;

export function HomeScreen() {
  const { enabled: isPanel } = usePanelPolicy();
  if (isPanel) return <PanelHome />;
  return SHOW_MOCK_DEVICE_CARDS ? <DemoHome /> : <AccountHome />;
}

/** The homes of the account, one at a time. */
function AccountHome() {
  const { homes, families, shownID } = useHomes();
  const { hasLooked, isLooking } = useStore(homes);
  const { cancelFamilyRequest } = useFamilyOperations();
  const selected = useFamilySelection(({ selectedFamily }) => selectedFamily);
  const isSwitching = useFamilySelection(({ status }) => status === 'switching');
  const { view, changeView } = useHomeView(shownID, viewKey);
  const creation = useCreationEntry();

  if (!selected) {
    const isWaiting = !hasLooked || (isLooking && !isSwitching);
    return (
      <AppScreen loading={isWaiting}>
        {isWaiting ? null : <NoHome {...{ homes, families }} />}
      </AppScreen>
    );
  }
  return (
    <HomePage
      families={[...(families ?? [selected]), ...creation]}
      onSelectFamily={(family) => void homes.selectFamily(family)}
      view={view}
      onChangeView={(next) => {
        changeView(next);
        if (next === 'zones' && view !== next) void homes.refreshSelected();
      }}
      onListHomes={() => void homes.listHomes()}
      onRefresh={homes.refresh}
      onRefreshCancel={cancelFamilyRequest}
      notice={<HomeNotice homes={homes} />}
    />
  );
}

/** The last entry of the list of homes, once there is a screen that makes one. */
function useCreationEntry(): FamilySummary[] {
  const canOpen = useCanOpen();
  if (!canOpen(routes.FAMILY_SETTINGS)) return [];
  return [{ pk: CREATE_HOME_PK, name: i18n.t('home.familyCreate'), icon_name: 'add' }];
}
