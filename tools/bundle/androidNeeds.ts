import { AndroidConfig, withAndroidManifest, type ConfigPlugin } from 'expo/config-plugins';

const SETTINGS_PAGES = ['android.settings.WIFI_SETTINGS', 'android.settings.SETTINGS'];

/** What this app needs of an Android project beyond what its libraries ask for themselves. */
export const withAndroidNeeds: ConfigPlugin = (config) =>
  withAndroidManifest(config, (file) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(file.modResults);
    // The interface mirrors itself.
    application.$['android:supportsRtl'] = 'false';
    // New devices and cameras of the household speak plain http.
    application.$['android:usesCleartextTraffic'] = 'true';
    // Before a settings page opens, Android asks whether it exists, and hides that from undeclared callers.
    file.modResults.manifest.queries.push({
      intent: SETTINGS_PAGES.map((page) => ({ action: [{ $: { 'android:name': page } }] })),
    });
    return file;
  });
