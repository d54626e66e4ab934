import { buildSettings } from '../../platform/buildSettings';

export const appConfig = Object.freeze({
  serverHttpBaseUrl: `${buildSettings.server}/backend/main_app/api`,
  serverWsBaseUrl: `${buildSettings.server.replace(/^http/, 'ws')}/backend/ws/main_app/ws`,
  websiteUrlAgreement: `${buildSettings.website}/policies`,
  googleOAuth2Config: buildSettings.google,
});
