import { addressForPhones, PORT } from './addresses.ts';
import { problemOfPanelPIN } from './bundle/buildSettings.ts';
import { environmentOf, panelPIN } from './bundle/bundle.ts';
import { fail, hand, run } from './processes.ts';

if (!process.env.ANDROID_HOME) {
  fail('This needs the Android SDK: install Android Studio and let ANDROID_HOME name its folder.');
}
const release = process.argv.includes('--release');
const isPanel = process.argv.includes('--panel');
const env = environmentOf(isPanel ? 'panel' : 'phone');
// A release goes to people: its service must be named. Anything else talks to `npm start`.
if (!release) env.SERVER_URL ||= addressForPhones(PORT);
if (!env.SERVER_URL) fail('Name the service that the app is to use: SERVER_URL=https://…');
const problem = isPanel && release && problemOfPanelPIN(process.env);
if (problem) fail(problem);
if (isPanel && !release) console.log(`The PIN of the panel's administrator is ${panelPIN}.`);

console.log('Preparing the Android project …');
const prepared = await run('expo', ['prebuild', '--platform', 'android', '--no-install'], env);
if (!prepared.ok) fail(`${prepared.output}\nThe Android project could not be prepared.`);

const variant = release ? ['--variant', 'release', '--no-bundler'] : [];
process.exitCode = await hand('expo', ['run:android', ...variant], env);
