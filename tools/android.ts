import { cpSync, mkdirSync } from 'node:fs';
import path from 'node:path';
import { addressForPhones, PORT } from './addresses.ts';
import { problemOfAndroidTools, problemOfSigning } from './bundle/androidTools.ts';
import { problemOfPanelPIN, problemOfVersion } from './bundle/buildSettings.ts';
import { environmentOf, generateAndroidProject, panelPIN, type Edition } from './bundle/bundle.ts';
import { fail, hand } from './processes.ts';

const release = process.argv.includes('--release');
const edition: Edition = process.argv.includes('--panel') ? 'panel' : 'phone';
const env = environmentOf(edition);
const problem =
  problemOfVersion(env) ?? problemOfAndroidTools(env) ?? (release ? problemOfRelease() : null);
if (problem) fail(problem);

if (!release) {
  // A release goes to people. Anything else talks to `npm start`.
  env.SERVER_URL ||= addressForPhones(PORT);
  if (edition === 'panel') console.log(`The PIN of the panel's administrator is ${panelPIN}.`);
}

console.log('Preparing the Android project …');
const prepared = await generateAndroidProject(env);
if (!prepared.ok) fail(`${prepared.output}\nThe Android project could not be prepared.`);
process.exitCode = release ? await buildRelease() : await hand('expo', ['run:android'], env);

function problemOfRelease(): string | null {
  if (!env.SERVER_URL) return 'Name the service that the app is to use: SERVER_URL=https://…';
  return (edition === 'panel' ? problemOfPanelPIN(process.env) : null) ?? problemOfSigning(env);
}

/** Needs no device. The files are copied out of `android/`, which the next build makes anew. */
async function buildRelease(): Promise<number> {
  // Gradle would look for it in its own folder.
  const keystore = env.KEYSTORE && path.resolve(env.KEYSTORE);
  const tasks = ['app:assembleRelease', 'app:bundleRelease'];
  const code = await hand(path.resolve('android/gradlew'), ['--project-dir', 'android', ...tasks], {
    ...env,
    KEYSTORE: keystore,
  });
  if (code) return code;
  mkdirSync('dist', { recursive: true });
  const made = { apk: 'apk/release/app-release.apk', aab: 'bundle/release/app-release.aab' };
  for (const [kind, file] of Object.entries(made)) {
    cpSync(path.join('android/app/build/outputs', file), `dist/${edition}.${kind}`);
  }
  console.log(
    `\ndist/${edition}.apk is for devices, dist/${edition}.aab for stores that ask for it.`,
  );
  console.log(
    keystore
      ? `Both are signed with the key "${env.KEY_ALIAS}".`
      : "Both are signed with Android's debug key, which no store accepts: KEYSTORE names the owner's.",
  );
  return 0;
}
