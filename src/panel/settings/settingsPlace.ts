import { panelRuntime } from '../../core/panel/panelRuntime';
import type { PanelRuntimeSnapshot } from '../../core/panel/types';
import { createStore } from '../../core/shapes/store';
import type { PanelTextKey } from '../../i18n/panelText';

export type SettingsView = 'overview' | 'unlock' | 'admin' | 'access' | 'pin' | 'screenSaver';

interface ViewFacts {
  title: PanelTextKey;
  /** Where its back button leads. */
  parent: SettingsView | null;
  hasForm?: true;
  /** The width of the page; that of all content when left out. */
  maxWidth?: number;
  /** Asked before what was changed in the form is lost. */
  discard?: PanelTextKey;
}

const PIN_WIDTH = 440;

export const VIEWS: Readonly<Record<SettingsView, ViewFacts>> = {
  overview: { title: 'settings', parent: null },
  unlock: { title: 'unlockTitle', parent: 'overview', hasForm: true, maxWidth: PIN_WIDTH },
  admin: { title: 'administration', parent: 'overview' },
  pin: { title: 'changePin', parent: 'admin', hasForm: true, maxWidth: PIN_WIDTH },
  access: { title: 'access', parent: 'admin', hasForm: true, discard: 'discardConfirm' },
  screenSaver: {
    title: 'screenSaver',
    parent: 'admin',
    hasForm: true,
    discard: 'screenSaverDiscardConfirm',
    maxWidth: 560,
  },
};

interface SettingsPlace {
  view: SettingsView;
  /** The unlock for which the view was opened. */
  adminGeneration: number;
  /** What has just succeeded. */
  notice: PanelTextKey | null;
}

/**
 * Where somebody is in the panel's settings. It lies outside the screen, because saving the access
 * rules builds the whole signed-in part anew: the administrator finds themselves where they were.
 */
export const settingsPlace = createStore<SettingsPlace>({
  view: 'overview',
  adminGeneration: 0,
  notice: null,
});

export function goTo(view: SettingsView, notice: PanelTextKey | null = null): void {
  const { adminGeneration } = panelRuntime.getSnapshot();
  settingsPlace.publish({ view, adminGeneration, notice });
}

/** A lock leads the administrator's views back to the overview, and theirs alone. */
export function shownPlace(
  { view, adminGeneration, notice }: SettingsPlace,
  panel: Pick<PanelRuntimeSnapshot, 'adminUnlocked' | 'adminGeneration'>,
): Pick<SettingsPlace, 'view' | 'notice'> {
  if (view === 'overview') return { view, notice };
  if (view === 'unlock') return { view: panel.adminUnlocked ? 'admin' : view, notice };
  const isTheirs = panel.adminUnlocked && panel.adminGeneration === adminGeneration;
  return isTheirs ? { view, notice } : { view: 'overview', notice: null };
}
