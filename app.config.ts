import type { ExpoConfig } from 'expo/config';
import { toBackendAppVersion } from './src/core/config/appVersion.ts';
import { withAndroidNeeds } from './tools/bundle/androidNeeds.ts';
import { readBuildSettings } from './tools/bundle/buildSettings.ts';

const settings = readBuildSettings();

// Brands and editions can stand side by side on one device.
const id = `app.${settings.brand.toLowerCase()}.${settings.panel ? 'panel' : 'phone'}`;

const BLUE = '#0048BA';
const foreground = './src/app/assets/iconForeground.png';

const config: ExpoConfig = {
  name: settings.name,
  slug: 'home',
  version: settings.version,
  // Google's page for linking an account returns to an address that begins with the app's id.
  scheme: id,
  platforms: ['android', 'web'],
  icon: './src/app/assets/icon.png',
  experiments: { reactCompiler: true, chunking: { mode: 'granular' } },
  web: { bundler: 'metro', output: 'single', lang: 'fa', favicon: './src/app/assets/favicon.png' },
  android: {
    package: id,
    // Android takes an update only with a higher one: 57700 for 5.7.7 and for 5.77.
    versionCode: Math.round(toBackendAppVersion(settings.version) * 10_000),
    adaptiveIcon: {
      foregroundImage: foreground,
      // For people who have all icons in the colours of their wallpaper.
      monochromeImage: foreground,
      backgroundColor: BLUE,
    },
    // For the voice assistant, which asks when somebody first speaks to it.
    permissions: ['android.permission.RECORD_AUDIO'],
    blockedPermissions: [
      'android.permission.READ_MEDIA_VISUAL_USER_SELECTED',
      // Only a wall panel plays the music of its tablet.
      ...(settings.panel ? [] : ['android.permission.READ_MEDIA_AUDIO']),
      // Development builds declare it themselves, for their error screen.
      'android.permission.SYSTEM_ALERT_WINDOW',
    ],
  },
  plugins: [
    // No backup holds anything of this app.
    ['expo-secure-store', { configureAndroidBackup: false }],
    'expo-font',
    ['expo-splash-screen', { image: foreground, imageWidth: 220, backgroundColor: BLUE }],
    'expo-image-picker',
    'expo-location',
    ['expo-media-library', { granularPermissions: ['audio'] }],
  ],
};

export default withAndroidNeeds(config);
