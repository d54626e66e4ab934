import { applicationApi } from '../../core/api/endpoints/applicationApi';
import { companyApi } from '../../core/api/endpoints/companyApi';
import { userApi } from '../../core/api/endpoints/userApi';
import { buildConfig } from '../../core/config/buildConfig';
import { applyCompanyDetail } from '../../core/config/runtimeConfig';
import { languageController } from '../../core/language';
import { appIdStore } from '../../core/session/appIdStore';
import { sessionStore } from '../../core/session/sessionStore';
import { themeModeStore } from '../../theme/themeModeStore';
import { createStartup } from './createStartup';
import { getLocation } from './getLocation';
import { purgeRemovedOfflineData } from './offlineData';

/** The one start-up of the process. */
export const startup = createStartup({
  build: buildConfig,
  session: sessionStore,
  defaultThemeMode: themeModeStore.defaultMode,
  ensureAppId: appIdStore.ensureAppId,
  purgeRemovedOfflineData,
  loadLanguage: languageController.loadLanguage,
  loadThemeMode: () => themeModeStore.loadMode(),
  applyCompanyDetail,
  getCompanyDetail: companyApi.getCompanyDetail,
  getLatestApp: applicationApi.getLatestApp,
  getLocation,
  status: userApi.status,
});
