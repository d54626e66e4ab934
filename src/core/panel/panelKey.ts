import { buildConfig } from '../config/buildConfig';

/** Under which a wall panel stores something. Brands can stand side by side on one tablet. */
export const panelKey = (name: string, brand = buildConfig.extra.app_name) =>
  `panel.${brand}.${name}`;
