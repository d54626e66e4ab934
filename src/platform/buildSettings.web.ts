import type * as native from './buildSettings';

const built: typeof native.buildSettings = JSON.parse(
  process.env.EXPO_PUBLIC_BUILD_SETTINGS ?? '{}',
);

/** The host that served the page is the service too, unless the build names another one. */
const pageHost = typeof location === 'undefined' ? 'http://localhost' : location.origin;

export const buildSettings: typeof native.buildSettings = {
  ...built,
  server: built.server || pageHost,
  website: built.website || built.server || pageHost,
};

export const deviceName: typeof native.deviceName = browserName();

function browserName(): string {
  const agent = typeof navigator === 'undefined' ? '' : navigator.userAgent;
  const names = {
    'Edg/': 'Edge',
    'OPR/': 'Opera',
    'Chrome/': 'Chrome',
    'Firefox/': 'Firefox',
    'Safari/': 'Safari',
  };
  return Object.entries(names).find(([mark]) => agent.includes(mark))?.[1] ?? 'Browser';
}
