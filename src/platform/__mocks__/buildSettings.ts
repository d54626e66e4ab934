import type { BuildSettings } from '../buildSettings';

export const buildSettings: BuildSettings = {
  version: '5.7.6',
  name: 'Home',
  brand: 'ORIVAN',
  panel: false,
  panelPIN: '246810',
  // Tests against a running cloud set its address before they load anything.
  server: process.env.TEST_SERVER ?? 'http://service.test',
  website: 'https://site.test',
  google: {},
};

export const deviceName = 'Test device';
