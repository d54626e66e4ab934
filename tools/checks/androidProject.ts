import { cpSync, mkdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import path from 'node:path';
import { AndroidConfig } from 'expo/config-plugins';
import { cameraStreams } from '../bundle/androidNeeds.ts';
import { environmentOf, type Edition } from '../bundle/bundle.ts';
import { run } from '../processes.ts';

/** What a person is asked for. A library that wants more shows here and needs a reason or a refusal. */
const PERMISSIONS = [
  'ACCESS_COARSE_LOCATION',
  'ACCESS_FINE_LOCATION',
  'CAMERA',
  'INTERNET',
  'READ_EXTERNAL_STORAGE',
  'RECORD_AUDIO',
  'VIBRATE',
  'WRITE_EXTERNAL_STORAGE',
];
const OF_PANELS = [...PERMISSIONS, 'READ_MEDIA_AUDIO'];

const APPLICATION = {
  'android:supportsRtl': 'false',
  'android:usesCleartextTraffic': 'true',
  // Rules of the secure store: its content stays out of backups.
  'android:fullBackupContent': '@xml/secure_store_backup_rules',
  'android:dataExtractionRules': '@xml/secure_store_data_extraction_rules',
};

/** Generates an edition's Android project aside and answers what is wrong with it. */
export async function faultsOfAndroidProject(edition: Edition): Promise<string[]> {
  const folder = path.resolve('.cache', `android-${edition}`);
  rmSync(folder, { recursive: true, force: true });
  mkdirSync(folder, { recursive: true });
  for (const part of ['package.json', 'app.config.ts', 'tools', 'src/app/assets']) {
    cpSync(part, path.join(folder, part), { recursive: true });
  }
  symlinkSync(path.resolve('node_modules'), path.join(folder, 'node_modules'));
  const made = await run('expo', ['prebuild', '--platform', 'android', '--no-install', folder], {
    ...environmentOf(edition),
    CI: '1',
    EXPO_OFFLINE: '1',
  });
  if (!made.ok) return [made.output];

  const main = path.join(folder, 'android/app/src/main/AndroidManifest.xml');
  const { manifest } = await AndroidConfig.Manifest.readAndroidManifestAsync(main);
  const application = manifest.application?.[0]?.$ ?? {};
  const attributes = new Map<string, string | undefined>(Object.entries(application));
  const asked = (manifest['uses-permission'] ?? [])
    .filter(({ $ }) => new Map(Object.entries($)).get('tools:node') !== 'remove')
    .map(({ $ }) => $['android:name'].replace('android.permission.', ''));
  const expected = edition === 'panel' ? OF_PANELS : PERMISSIONS;
  const gradle = readFileSync(path.join(folder, 'android/app/build.gradle'), 'utf8');

  return [
    ...Object.entries(APPLICATION)
      .filter(([name, value]) => attributes.get(name) !== value)
      .map(([name, value]) => `${name} is ${attributes.get(name)}, not ${value}`),
    ...asked.filter((name) => !expected.includes(name)).map((name) => `asks for ${name}`),
    ...(gradle.includes(cameraStreams()) ? [] : ['plays no RTSP']),
    ...(gradle.includes(`.${edition}'`) ? [] : [`the application id does not end in ${edition}`]),
  ].map((fault) => `${edition} edition: ${fault}`);
}
