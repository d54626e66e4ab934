import Constants from 'expo-constants';

/** What a build was made with: `tools/bundle/buildSettings.ts` reads it from the environment. */
export interface BuildSettings {
  /** The version as people see it, such as "5.7.6". */
  version: string;
  name: string;
  /** The brand key, an upper-case word. */
  brand: string;
  /** True in the wall tablet's edition. */
  panel: boolean;
  /** Six digits with which its first administrator unlocks a wall panel. */
  panelPIN?: string;
  /** Scheme and host of the service, without a slash at the end. */
  server: string;
  /** Scheme and host of the brand's website. */
  website: string;
  google: {
    androidClientId?: string;
    iosClientId?: string;
    webClientId?: string;
    /** For the platform's development proxy. */
    expoClientId?: string;
  };
}

export const buildSettings: BuildSettings = JSON.parse(
  process.env.EXPO_PUBLIC_BUILD_SETTINGS ?? '{}',
);

export const deviceName = Constants.deviceName ?? 'Android';
