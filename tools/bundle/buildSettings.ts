import { readFileSync } from 'node:fs';
import type { BuildSettings } from '../../src/platform/buildSettings.ts';
import type { Environment } from '../processes.ts';

const manifest: { version: string } = JSON.parse(
  readFileSync(new URL('../../package.json', import.meta.url), 'utf8'),
);

/** The settings of a build, from the environment. The README lists them. */
export function readBuildSettings(env: Environment = process.env): BuildSettings {
  const panel = isOn(env.PANEL);
  const server = withoutSlash(env.SERVER_URL);
  return {
    version: env.APP_VERSION || manifest.version,
    name: env.APP_NAME || (panel ? 'Home Panel' : 'Home'),
    brand: env.BRAND || 'ORIVAN',
    panel,
    server,
    website: withoutSlash(env.WEBSITE_URL) || server,
    google: {
      androidClientId: env.GOOGLE_ANDROID_CLIENT_ID,
      iosClientId: env.GOOGLE_IOS_CLIENT_ID,
      webClientId: env.GOOGLE_WEB_CLIENT_ID,
      expoClientId: env.GOOGLE_EXPO_CLIENT_ID,
    },
  };
}

function isOn(value: string | undefined): boolean {
  return value === '1' || value === 'true';
}

function withoutSlash(address = ''): string {
  return address.replace(/\/+$/, '');
}
