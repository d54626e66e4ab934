import { cpSync, globSync, mkdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import path from 'node:path';
import { AndroidConfig } from 'expo/config-plugins';
import { cameraStreams, ERROR_NAMES } from '../bundle/androidNeeds.ts';
import { environmentOf, generateAndroidProject, type Edition } from '../bundle/bundle.ts';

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

/** What the configuration of the project reads. */
const PARTS = [
  'package.json',
  'app.config.ts',
  'tools',
  'src/app/assets',
  'src/core/config/appVersion.ts',
];

/** No library may overrule these. */
const APPLICATION = {
  'android:supportsRtl': 'false',
  'android:usesCleartextTraffic': 'true',
  'android:allowBackup': 'false',
  'android:dataExtractionRules': '@xml/transfer_rules',
};

/** What may change while somebody types: Android would make the screen anew, and empty. */
const CHANGES = ['fontScale', 'keyboard', 'layoutDirection', 'locale', 'orientation', 'uiMode'];

/** Generates the Android project aside, edition after edition in one place, and answers what is wrong. */
export async function faultsOfAndroidProject(): Promise<string[]> {
  const folder = path.resolve('.cache/android-project');
  rmSync(folder, { recursive: true, force: true });
  mkdirSync(folder, { recursive: true });
  for (const part of PARTS) {
    cpSync(part, path.join(folder, part), { recursive: true });
  }
  symlinkSync(path.resolve('node_modules'), path.join(folder, 'node_modules'));

  const phone = await generate('phone', folder);
  const panel = await generate('panel', folder);
  const phoneAgain = await generate('phone', folder);
  const places = new Set([...phone.files.keys(), ...phoneAgain.files.keys()]);
  const leftBehind = [...places].filter(
    (place) => phone.files.get(place) !== phoneAgain.files.get(place),
  );
  return [
    ...phone.faults,
    ...panel.faults,
    ...leftBehind.map((place) => `a phone edition after a panel edition has another ${place}`),
  ];
}

async function generate(edition: Edition, folder: string) {
  const env = { ...environmentOf(edition), CI: '1', EXPO_OFFLINE: '1' };
  const made = await generateAndroidProject(env, folder);
  if (!made.ok) throw new Error(made.output);
  const project = path.join(folder, 'android');
  const files = new Map(
    globSync('**/*', { cwd: project, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map((entry) => path.join(entry.parentPath, entry.name))
      .map((file) => [path.relative(project, file), readFileSync(file, 'base64')]),
  );
  return { files, faults: await faultsOf(edition, path.join(project, 'app')) };
}

async function faultsOf(edition: Edition, app: string): Promise<string[]> {
  const main = path.join(app, 'src/main/AndroidManifest.xml');
  const file = await AndroidConfig.Manifest.readAndroidManifestAsync(main);
  const application = AndroidConfig.Manifest.getMainApplicationOrThrow(file);
  const activity = AndroidConfig.Manifest.getMainActivityOrThrow(file);
  const handled = activity.$['android:configChanges']?.split('|') ?? [];
  const attributes = new Map<string, string | undefined>(Object.entries(application.$));
  const replaced = attributes.get('tools:replace')?.split(',') ?? [];
  const asked = (file.manifest['uses-permission'] ?? [])
    .filter(({ $ }) => new Map(Object.entries($)).get('tools:node') !== 'remove')
    .map(({ $ }) => $['android:name'].replace('android.permission.', ''));
  const expected = edition === 'panel' ? OF_PANELS : PERMISSIONS;
  const gradle = readFileSync(path.join(app, 'build.gradle'), 'utf8');
  const rules = readFileSync(path.join(app, 'proguard-rules.pro'), 'utf8');
  const id = /applicationId '(.*)'/.exec(gradle)?.[1] ?? '';

  return [
    ...Object.entries(APPLICATION)
      .filter(([name, value]) => attributes.get(name) !== value || !replaced.includes(name))
      .map(([name, value]) => `${name} is ${attributes.get(name)}, or not sure to be ${value}`),
    ...asked.filter((name) => !expected.includes(name)).map((name) => `asks for ${name}`),
    ...expected.filter((name) => !asked.includes(name)).map((name) => `does not ask for ${name}`),
    ...CHANGES.filter((change) => !handled.includes(change)).map(
      (change) => `loses what was typed at a change of ${change}`,
    ),
    ...(rules.includes(ERROR_NAMES) ? [] : ['does not know a lost key by its name']),
    ...(gradle.includes(cameraStreams()) ? [] : ['plays no RTSP']),
    ...(gradle.includes("storeFile file(System.getenv('KEYSTORE'))")
      ? []
      : ["takes no owner's key"]),
    ...(id.endsWith(`.${edition}`) ? [] : [`the application id is "${id}"`]),
    ...(AndroidConfig.Scheme.hasScheme(id, file) ? [] : ["Google's page finds no way back"]),
  ].map((fault) => `${edition} edition: ${fault}`);
}
