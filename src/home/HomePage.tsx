import { useNavigation } from '@react-navigation/native';
import { useEffect, useState, type ComponentType, type ReactNode } from 'react';
import { useSelectedFamily } from '../core/family/useLiveHome';
import type { FamilySummary, ResourceId } from '../core/model/types';
import { routes } from '../core/routes';
import { useUserWebSocketState } from '../core/socket/useUserWebSocketState';
import { useCanOpen } from '../core/useCanOpen';
import { DeviceMenuProvider } from '../devices/menu/DeviceMenuProvider';
import { i18n } from '../i18n/i18n';
import { panelText } from '../i18n/panelText';
import { AppRequestState } from '../ui/state/AppRequestState';
import { fetchAhead, lazyPart, type WaitingProps } from '../ui/state/lazyPart';
import { AppScreen } from '../ui/surface/AppScreen';
import { useShortWindow } from '../ui/surface/useShortWindow';
import { AsItWas } from './AsItWas';
import { EmptyState } from './EmptyState';
import { isFloorPlanActive } from './floorPlan/floorPlan';
import { AsOfLine } from './header/ConnectionStatus';
import { HomeHeader } from './header/HomeHeader';
import { HomeViewSwitcher } from './header/HomeViewSwitcher';
import {
  HOME_VIEWS,
  type HomeView,
  type HomeViewProps,
  VIEW_DEVICES,
  VIEW_FLOOR_PLAN,
  VIEW_ZONES,
} from './homeViews';
import { OneView } from './OneView';
import { useShownHome } from './useShownHome';
import { HomeFamily } from './zones/HomeFamily';

const VIEWS: Record<HomeView, ComponentType<HomeViewProps>> = {
  [VIEW_ZONES]: HomeFamily,
  // Loaded later, since the cards of all kinds of device come with this view.
  [VIEW_DEVICES]: lazyPart(
    () => import('./devicesView/HomeDevicesView').then((module) => module.HomeDevicesView),
    WaitingView,
    'home',
  ),
  [VIEW_FLOOR_PLAN]: lazyPart(
    () => import('./floorPlan/HomeFloorPlan').then((module) => module.HomeFloorPlan),
    WaitingView,
    'floorPlan',
  ),
};

function WaitingView({ failure }: WaitingProps) {
  return <AppRequestState state={failure ? 'error' : 'loading'} {...failure} />;
}

interface Props extends Omit<HomeViewProps, 'header' | 'onShowRoom' | 'zonePK'> {
  /** The homes that the header's sheet offers. */
  families: readonly FamilySummary[];
  onSelectFamily: (family: FamilySummary) => void;
  /** Called when the sheet opens: there may be others by now. */
  onListHomes?: () => void;
  /** A wall panel may show fewer, or none. */
  allowedViews?: readonly HomeView[];
  view: HomeView | null;
  onChangeView: (view: HomeView) => void;
  /** What is wrong with the home or the list, if anything. */
  notice?: ReactNode;
}

export function HomePage({
  families,
  onSelectFamily,
  onListHomes,
  allowedViews = HOME_VIEWS,
  view,
  onChangeView,
  notice,
  ...viewProps
}: Props) {
  const { connected } = useUserWebSocketState();
  const [room, setRoom] = useState<ResourceId>();
  const isShort = useShortWindow();
  const home = useShownHome(
    (family) =>
      family && {
        pk: family.pk,
        name: family.name,
        family_pic: family.family_pic,
        icon_name: family.icon_name,
        hasPlan: isFloorPlanActive(family.floor_plan_active),
        isEmpty: family.zones.length === 0,
      },
  );
  const hasPlan = home?.hasPlan === true;
  useEffect(() => {
    const views = fetchAhead('home').then(() => (hasPlan ? fetchAhead('floorPlan') : undefined));
    void views.then(() => fetchAhead('rest'));
  }, [hasPlan]);
  if (!home) return null;
  const offered = allowedViews.filter((candidate) => candidate !== VIEW_FLOOR_PLAN || home.hasPlan);
  const shown = view && (offered.includes(view) ? view : VIEW_ZONES);
  const Content = shown && VIEWS[shown];
  function change(next: HomeView, zonePK?: ResourceId): void {
    setRoom(zonePK);
    onChangeView(next);
  }
  const isPlan = shown === VIEW_FLOOR_PLAN;
  const header = (
    <>
      {/* In a short window the plan takes the room of the header, which it could not scroll away. */}
      {isShort && isPlan ? (
        <AsOfLine />
      ) : (
        <HomeHeader
          families={families}
          selected={home}
          onSelectFamily={onSelectFamily}
          onListHomes={onListHomes}
          isConnected={connected}
        />
      )}
      {notice}
      {!home.isEmpty && offered.length > 1 ? (
        <HomeViewSwitcher views={offered} value={shown} onChange={(next) => change(next)} />
      ) : null}
    </>
  );
  const scrollsAway = isShort && Boolean(Content) && !isPlan && !home.isEmpty && offered.length > 0;
  let content: ReactNode = Content && (
    <OneView key={home.pk} name={shown}>
      <Content
        {...viewProps}
        header={scrollsAway ? header : null}
        zonePK={room}
        onShowRoom={(zonePK) => change(VIEW_DEVICES, zonePK)}
      />
    </OneView>
  );
  // Only a wall panel may be without devices.
  if (offered.length === 0) {
    content = <AppRequestState state="permission" message={panelText('denied')} />;
  } else if (home.isEmpty) {
    content = <NoZones />;
  }

  return (
    <DeviceMenuProvider>
      <AppScreen>
        {scrollsAway ? null : header}
        <AsItWas>{content}</AsItWas>
      </AppScreen>
    </DeviceMenuProvider>
  );
}

function NoZones() {
  const navigation = useNavigation();
  const canOpen = useCanOpen();
  const mayEdit = useShownHome((home) => home?.permission?.edit === true);
  const arePanelRulesInTheWay = useSelectedFamily((home) => Boolean(home?.zones.length));
  const hasClosed = useSelectedFamily((home) => home?.hasClosedZones === true);
  if (arePanelRulesInTheWay) {
    return (
      <EmptyState
        icon="lock-outline"
        title={panelText('noRooms')}
        ctaLabel={panelText('settings')}
        onPress={() => navigation.navigate(routes.ACCOUNT)}
      />
    );
  }
  if (hasClosed) return <EmptyState icon="lock-outline" title={i18n.t('home.zonesClosedTitle')} />;
  return (
    <EmptyState
      icon="dashboard-customize"
      title={i18n.t('home.noZonesTitle')}
      ctaLabel={mayEdit && canOpen(routes.ZONE_EDIT) ? i18n.t('home.noZonesCTA') : undefined}
      onPress={() => navigation.navigate(routes.ZONE_EDIT, { zonePK: null })}
    />
  );
}
