import { readFileSync } from 'node:fs';
import { toBackendAppVersion } from '../../src/core/config/appVersion.ts';
import type { BuildSettings } from '../../src/platform/buildSettings.ts';
import type { Environment } from '../processes.ts';

const versionIn = (file: string): string =>
  JSON.parse(readFileSync(new URL(`../../${file}`, import.meta.url), 'utf8')).version;

const versionOf = ({ APP_VERSION }: Environment) => APP_VERSION || versionIn('package.json');

/** The settings of a build, from the environment. The README lists them. */
export function readBuildSettings(env: Environment = process.env): BuildSettings {
  const panel = isOn(env.PANEL);
  const server = withoutSlash(env.SERVER_URL);
  const problem = problemOfVersion(env) ?? (panel && problemOfPanelPIN(env));
  if (problem) throw new Error(problem);
  return {
    version: versionOf(env),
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

/** Null when the service can count the version: an app with another one would never get past its start. */
export function problemOfVersion(env: Environment): string | null {
  const version = versionOf(env);
  try {
    toBackendAppVersion(version);
    return null;
  } catch {
    return `The service cannot count version ${version}: the next one that works is ${versionAfter(version)}.`;
  }
}

function versionAfter(version: string): string {
  // A word says nothing: the project still knows its last version, at least in the list of its packages.
  const known = [version, versionIn('package.json'), versionIn('package-lock.json')];
  const numbers = known.map((text) => text.match(/\d+/g)).find((found) => found) ?? [];
  const [major = 0, minor = 0, patch = 0] = numbers.map(Number);
  if (patch < 9 && minor < 10) return `${major}.${minor}.${patch + 1}`;
  return minor < 9 ? `${major}.${minor + 1}.0` : `${major + 1}.0.0`;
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
