import { buildSettings, deviceName } from '../../platform/buildSettings';

export interface BuildConfig {
  readonly version: string;
  /** The name that people see. */
  readonly name: string;
  readonly deviceName: string;
  readonly extra: {
    /** The brand key, such as "ORIVAN". */
    readonly app_name: string;
    /** Set in the edition for wall tablets. */
    readonly panel?: boolean;
  };
}

export const buildConfig: BuildConfig = Object.freeze({
  version: buildSettings.version,
  name: buildSettings.name,
  deviceName,
  extra: Object.freeze({
    app_name: buildSettings.brand,
    ...(buildSettings.panel && { panel: true }),
  }),
});
