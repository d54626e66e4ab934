import { buildConfig } from '../config/buildConfig';

/** The key under which a wall panel stores something. A tablet can hold the apps of several brands. */
export const panelKey = (name: string, brand = buildConfig.extra.app_name) =>
  `panel.${brand}.${name}`;
