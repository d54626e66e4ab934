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
  const problem = panel && problemOfPanelPIN(env);
  if (problem) throw new Error(problem);
  return {
    version: env.APP_VERSION || manifest.version,
    name: env.APP_NAME || (panel ? 'Home Panel' : 'Home'),
    brand: env.BRAND || 'ORIVAN',
    panel,
    ...(panel && { panelPIN: env.PANEL_PIN }),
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

/** Null when the build can give a new wall panel its first PIN. */
export function problemOfPanelPIN({ PANEL_PIN = '' }: Environment): string | null {
  if (/^\d{6}$/.test(PANEL_PIN)) return null;
  return 'A wall panel needs the PIN that unlocks it at first: PANEL_PIN=<six digits>';
}

function isOn(value: string | undefined): boolean {
  return value === '1' || value === 'true';
}

function withoutSlash(address = ''): string {
  return address.replace(/\/+$/, '');
}
