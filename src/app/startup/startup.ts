import { loadAsync } from 'expo-font';
import { applicationApi } from '../../core/api/endpoints/applicationApi';
import { companyApi } from '../../core/api/endpoints/companyApi';
import { userApi } from '../../core/api/endpoints/userApi';
import { buildConfig } from '../../core/config/buildConfig';
import { applyCompanyDetail } from '../../core/config/runtimeConfig';
import { liveHome } from '../../core/family/liveHome';
import { languageController } from '../../core/language';
import { appIdStore } from '../../core/session/appIdStore';
import { sessionStore } from '../../core/session/sessionStore';
import { withTimeout } from '../../core/shapes/withTimeout';
import { lastKnownLocation } from '../../platform/location';
import { isOnline, subscribe as subscribeNetwork } from '../../platform/network';
import { fontFiles } from '../../theme/fonts';
import { themeModeStore } from '../../theme/themeModeStore';
import { iconFonts } from '../../ui/text/iconFamilies';
import { loadPanelFrame } from '../PanelFrame';
import { createStartup } from './createStartup';
import { createFontLoader } from './fontLoader';
import { dropKeptHome, hideHome, readKeptHome } from './keptHome';
import { purgeRemovedOfflineData } from './offlineData';

function onServiceBack(listener: () => void) {
  let wasOnline = true;
  return subscribeNetwork((network) => {
    const isBack = isOnline(network) && !wasOnline;
    wasOnline = isOnline(network);
    if (isBack) listener();
  });
}

/** The one start-up of the process. */
export const startup = createStartup({
  build: buildConfig,
  session: sessionStore,
  ensureAppId: appIdStore.ensureAppId,
  purgeRemovedOfflineData,
  loadLanguage: languageController.loadLanguage,
  loadThemeMode: () => themeModeStore.loadMode(),
  loadPanelFrame,
  applyCompanyDetail,
  getCompanyDetail: companyApi.getCompanyDetail,
  getLatestApp: applicationApi.getLatestApp,
  lastKnownLocation,
  status: userApi.status,
  onServiceBack,
  readKeptHome,
  showKeptHome: ({ family, savedAt }) => liveHome.takeEarlier(family, savedAt),
  hideHome,
  dropKeptHome,
});

/** The icons of the first screens. The app is usable without them, so it waits no longer (ms). */
const ICONS_PATIENCE = 2000;
const loadIcons = () =>
  withTimeout(loadAsync(iconFonts), ICONS_PATIENCE).catch((error: unknown) =>
    console.warn('The icons come later', error),
  );

export const appFont = createFontLoader(() => Promise.all([loadAsync(fontFiles), loadIcons()]));
