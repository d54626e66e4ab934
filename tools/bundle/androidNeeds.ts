import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import path from 'node:path';
import {
  AndroidConfig,
  withAndroidManifest,
  withAppBuildGradle,
  type ConfigPlugin,
} from 'expo/config-plugins';

const SETTINGS_PAGES = ['android.settings.WIFI_SETTINGS', 'android.settings.SETTINGS'];

/**
 * The video player reads the streams of most cameras only with this part beside it, in the version that
 * it has itself.
 */
export function cameraStreams(): string {
  const player = path.dirname(createRequire(import.meta.url).resolve('expo-video/package.json'));
  const gradle = readFileSync(path.join(player, 'android/build.gradle'), 'utf8');
  const version = /androidxMedia3Version = "([\d.]+)"/.exec(gradle)?.[1];
  if (!version) throw new Error('The version of the video player cannot be told any more.');
  return `androidx.media3:media3-exoplayer-rtsp:${version}`;
}

const withCameraStreams: ConfigPlugin = (config) =>
  withAppBuildGradle(config, (file) => {
    file.modResults.contents += `\ndependencies {\n    implementation "${cameraStreams()}"\n}\n`;
    return file;
  });

/** What this app needs of an Android project beyond what its libraries ask for themselves. */
export const withAndroidNeeds: ConfigPlugin = (config) =>
  withAndroidManifest(withCameraStreams(config), (file) => {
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
