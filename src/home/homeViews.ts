import type { ReactNode } from 'react';
import type { ResourceId } from '../core/model/types';

export const VIEW_ZONES = 'zones';
export const VIEW_DEVICES = 'devices';
export const VIEW_FLOOR_PLAN = 'floorPlan';

/** The views in the order of their switcher. */
export const HOME_VIEWS = [VIEW_ZONES, VIEW_DEVICES, VIEW_FLOOR_PLAN] as const;
export type HomeView = (typeof HOME_VIEWS)[number];

/** What each view is given beside the live home. It is made anew for each home. */
export interface HomeViewProps {
  /** Reads the home again, and which others there are. */
  onRefresh: () => Promise<{ ok: boolean }>;
  onRefreshCancel: () => void;
  /** Shows the devices, beginning with those of the room. */
  onShowRoom: (zonePK: ResourceId) => void;
  /** Stands above the content and scrolls away with it. */
  header?: ReactNode;
  /** The room that was asked for. */
  zonePK?: ResourceId;
}
