import { createHash } from 'node:crypto';
import {
  existsSync,
  globSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import path from 'node:path';
import { problemOfVersion, readBuildSettings } from './buildSettings.ts';
import { run, type Environment } from '../processes.ts';
import { readScriptList } from './scriptList.ts';

export const editions = ['phone', 'panel'] as const;
export type Edition = (typeof editions)[number];

/** In a browser the phone edition can also be seen with its demo home, which has every kind of device. */
export const browserBuilds = [...editions, 'demo'] as const;
export type BrowserBuild = (typeof browserBuilds)[number];

/** Unlocks a panel that is only tried out, unless PANEL_PIN names another. A release names its own. */
export const panelPIN = process.env.PANEL_PIN || '246810';

const DEMO_SWITCH = 'EXPO_PUBLIC_MOCK_DEVICE_CARDS';

const SOURCES = [
  'src/**/*',
  'public/**/*',
  'index.ts',
  'app.config.ts',
  'babel.config.js',
  'metro.config.js',
  'package-lock.json',
  'tools/bundle/*',
];

export type Script = { ok: true; file: string } | { ok: false; output: string };
export type Bundled = { ok: true; folder: string; built: boolean } | { ok: false; output: string };

/** Beside the build: nobody who serves it needs the list. */
const scriptListOf = (edition: BrowserBuild) => path.resolve('dist', `${edition}.scripts.json`);

export const scriptsOf = (edition: BrowserBuild) => readScriptList(scriptListOf(edition));

export function environmentOf(build: BrowserBuild): Environment {
  const demo = build === 'demo' ? { [DEMO_SWITCH]: '1' } : {};
  const panel = build === 'panel' ? { PANEL: '1', PANEL_PIN: panelPIN } : { PANEL: '' };
  return { ...process.env, ...panel, ...demo };
}

/**
 * Builds an edition for the browser into `dist/`, unless the one there was made from the same sources.
 * Without a server it talks to the host that serves it.
 */
export async function bundleForBrowser(edition: BrowserBuild, server?: string): Promise<Bundled> {
  const folder = path.resolve('dist', edition);
  const env: Environment = { ...environmentOf(edition), SERVER_URL: server };
  const problem = problemOfVersion(env);
  if (problem) return { ok: false, output: problem };
  const made = path.join(folder, '.made-from');
  const sources = fingerprint(JSON.stringify([readBuildSettings(env), env[DEMO_SWITCH]]));
  if (
    existsSync(made) &&
    readFileSync(made, 'utf8') === sources &&
    existsSync(scriptListOf(edition))
  ) {
    return { ok: true, folder, built: false };
  }

  // Built beside the old one, so that whoever serves that keeps a whole app until the new one is ready.
  const fresh = path.resolve('.cache', `${edition}-${process.pid}`);
  const list = `${fresh}.scripts.json`;
  const result = await exportBundle('web', fresh, { ...env, SCRIPT_LIST: list });
  if (!result.ok) {
    rmSync(fresh, { recursive: true, force: true });
    return { ok: false, output: result.output };
  }
  writeFileSync(path.join(fresh, '.made-from'), sources);
  mkdirSync('dist', { recursive: true });
  rmSync(folder, { recursive: true, force: true });
  renameSync(fresh, folder);
  renameSync(list, scriptListOf(edition));
  return { ok: true, folder, built: true };
}

/** Down to the bytecode that phones run. */
export const bundleForAndroid = (edition: Edition) =>
  exportForAndroid(edition, `.cache/android-${edition}-bundle`);

/** The readable JavaScript before that step, with its source map beside it. */
export async function scriptForAndroid(edition: Edition): Promise<Script> {
  const folder = `.cache/android-${edition}-script`;
  const options = ['--no-bytecode', '--no-minify', '--source-maps'];
  const { ok, output } = await exportForAndroid(edition, folder, options);
  const [file] = globSync(`${folder}/_expo/static/js/android/*.js`);
  return ok && file ? { ok, file } : { ok: false, output };
}

/** Makes `android/` anew in a folder with the project, so that nothing of another edition stays in it. */
export const generateAndroidProject = (env: Environment, folder = '.') =>
  run('expo', ['prebuild', '--platform', 'android', '--no-install', folder], env);

function exportForAndroid(edition: Edition, folder: string, options: string[] = []) {
  const env = { ...environmentOf(edition), SERVER_URL: 'https://cloud.example' };
  return exportBundle('android', folder, env, options);
}

function exportBundle(
  platform: 'web' | 'android',
  folder: string,
  env: Environment,
  options: string[] = [],
) {
  return run('expo', ['export', '--platform', platform, '--output-dir', folder, ...options], {
    ...env,
    CI: '1',
    EXPO_OFFLINE: '1',
  });
}

function fingerprint(settings: string): string {
  const hash = createHash('sha256').update(settings);
  const files = SOURCES.flatMap((pattern) => globSync(pattern, { withFileTypes: true }))
    .filter((entry) => entry.isFile() && !entry.name.endsWith('.test.ts'))
    .map((entry) => path.join(entry.parentPath, entry.name))
    .sort();
  for (const file of files) hash.update(`\0${file}\0`).update(readFileSync(file));
  return hash.digest('hex');
}
