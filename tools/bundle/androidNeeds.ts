import { appendFileSync, cpSync, readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import path from 'node:path';
import {
  AndroidConfig,
  withAndroidManifest,
  withAppBuildGradle,
  withDangerousMod,
  type ConfigPlugin,
} from 'expo/config-plugins';

const SETTINGS_PAGES = ['android.settings.WIFI_SETTINGS', 'android.settings.SETTINGS'];

const APPLICATION = {
  // The app mirrors its interface by itself.
  'android:supportsRtl': 'false',
  // New devices and cameras of the household speak plain http.
  'android:usesCleartextTraffic': 'true',
  // The keys to what is kept never leave a phone: on another one it would be there and not readable.
  'android:allowBackup': 'false',
  'android:dataExtractionRules': '@xml/transfer_rules',
};

/**
 * Android leaves the screen as it is when these change, with all that was typed. Not `density`: texts
 * would keep their old size in new places.
 */
const HANDLED_CHANGES = ['fontScale', 'layoutDirection', 'locale', 'navigation'];

/** Expo names an error by its class, which a release renames: a lost key must show as ERR_DECRYPT. */
export const ERROR_NAMES =
  '-keepnames class * extends expo.modules.kotlin.exception.CodedException';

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

/** Gradle asks the environment itself, so that no password is written down. */
const SIGNING = `
if (System.getenv('KEYSTORE')) {
    android {
        signingConfigs {
            release {
                storeFile file(System.getenv('KEYSTORE'))
                storePassword System.getenv('KEYSTORE_PASSWORD')
                keyAlias System.getenv('KEY_ALIAS')
                keyPassword System.getenv('KEY_PASSWORD') ?: System.getenv('KEYSTORE_PASSWORD')
            }
        }
        buildTypes {
            release {
                signingConfig signingConfigs.release
            }
        }
    }
}
`;

const withGradleParts: ConfigPlugin = (config) =>
  withAppBuildGradle(config, (file) => {
    file.modResults.contents += `\ndependencies {\n    implementation "${cameraStreams()}"\n}\n${SIGNING}`;
    return file;
  });

const withRules: ConfigPlugin = (config) =>
  withDangerousMod(config, [
    'android',
    (file) => {
      const app = path.join(file.modRequest.platformProjectRoot, 'app');
      const rules = 'transfer_rules.xml';
      cpSync(path.join(import.meta.dirname, rules), path.join(app, 'src/main/res/xml', rules));
      appendFileSync(path.join(app, 'proguard-rules.pro'), `\n${ERROR_NAMES}\n`);
      return file;
    },
  ]);

/** What this app needs of an Android project beyond what its libraries ask for themselves. */
export const withAndroidNeeds: ConfigPlugin = (config) =>
  withAndroidManifest(withRules(withGradleParts(config)), (file) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(file.modResults);
    // Without `tools:replace`, a library that declares the opposite ends the build.
    Object.assign(application.$, APPLICATION, { 'tools:replace': Object.keys(APPLICATION).join() });
    const activity = AndroidConfig.Manifest.getMainActivityOrThrow(file.modResults);
    const changes = [activity.$['android:configChanges'], ...HANDLED_CHANGES];
    activity.$['android:configChanges'] = changes.join('|');
    // Before a settings page opens, Android asks whether it exists, and hides that from undeclared callers.
    file.modResults.manifest.queries.push({
      intent: SETTINGS_PAGES.map((page) => ({ action: [{ $: { 'android:name': page } }] })),
    });
    return file;
  });
