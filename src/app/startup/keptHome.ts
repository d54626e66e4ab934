import { buildConfig } from '../../core/config/buildConfig';
import { runtimeConfig } from '../../core/config/runtimeConfig';
import { createKeptHome, type KeptHome } from '../../core/family/keptHome';
import { liveHome } from '../../core/family/liveHome';
import { SHOW_MOCK_DEVICE_CARDS } from '../../core/flags';
import { sessionStore } from '../../core/session/sessionStore';
import { selectedFamilyStore } from '../../core/storage/selectedFamilyStore';
import { isAppInFront, subscribe } from '../../platform/appState';

/** A wall panel shows its home only after the rules for it were checked. */
const isKept = !buildConfig.extra.panel && !SHOW_MOCK_DEVICE_CARDS;

const keptHome = createKeptHome({
  madeBy: `${buildConfig.extra.app_name} ${buildConfig.version}`,
  storage: selectedFamilyStore,
  home: liveHome,
  token: sessionStore.getToken,
  brand: runtimeConfig.getSnapshot,
  onLeave: (listener) => subscribe((state) => !isAppInFront(state) && listener()),
});

/** Answers the function that ends it. */
export const keepHome = () => (isKept ? keptHome.start() : () => undefined);

export const readKeptHome = async (token: Promise<string | null>): Promise<KeptHome | null> =>
  isKept ? keptHome.read(token) : null;

/** Nobody who signs in next may see the home of the last session. Its stored copy goes with that. */
export const hideHome = () => liveHome.clear();

/** The next start must not show the home of the last run either. */
export function dropKeptHome(): void {
  hideHome();
  void selectedFamilyStore.removeKept();
}
