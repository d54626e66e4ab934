import { existsSync, globSync, readFileSync, rmSync } from 'node:fs';
import { faultsOfAndroidProject } from './androidProject.ts';
import { startOnAndroid } from './androidStart/androidStart.ts';
import { browserBuilds, bundleForBrowser, editions } from '../bundle/bundle.ts';
import { findChromium, installChromium } from '../chromium.ts';
import { faultsOfFirstLoad } from './firstLoad.ts';
import { faultsOfNativeModules } from './nativeModules.ts';
import { upwardImports } from './floors.ts';
import { run } from '../processes.ts';
import { writeTypeProject } from './twins.ts';
import { unusedCode } from './unused.ts';

export interface Result {
  passed: number;
  failed: number;
  output: string;
}

/** The options go to the program behind the check, such as the name of one test file. */
export type Check = (options: readonly string[]) => Promise<Result>;

const CODE = ['src', 'cloud', 'tools', 'e2e', ...globSync('*.ts')];

/** Longest first: they run side by side as far as the machine allows. */
export const sideBySide: Record<string, Check> = {
  android: () =>
    inTurn(editions, async (edition) => sum((await startOnAndroid(edition)).map(single))),
  browser: () =>
    inTurn(browserBuilds, async (edition) => {
      const result = await bundleForBrowser(edition);
      return single({ ok: result.ok, output: result.ok ? '' : result.output });
    }),

  unit: (options) => vitest('unit', options.length ? options : ['src/', 'tools/']),
  cloud: (options) => vitest('cloud', options.length ? options : ['cloud/']),
  types: async () => single(await run('tsc', ['--noEmit', '--project', writeTypeProject()])),
  lint: async () => single(await run('oxlint', ['--type-aware', ...CODE])),
  format: async () => single(await run('prettier', ['--check', '--log-level=warn', '.'])),
  floors: async () => fromFaults([...upwardImports(), ...faultsOfFirstLoad(), ...unusedCode()]),
  manifest: async () => {
    const found = [faultsOfNativeModules(), faultsOfAndroidProject()];
    return sum((await Promise.all(found)).map(fromFaults));
  },
};

/** Journeys run after everything else: they need the bundles, and a machine that answers in time. */
export const journeys: Check = async (options) => {
  const problem = findChromium() ? undefined : await installChromium();
  if (problem) return { passed: 0, failed: 1, output: problem };

  const report = '.cache/journeys.json';
  rmSync(report, { force: true });
  // Playwright colours its workers' output itself, and Node complains when both are set.
  const env = { NO_COLOR: undefined };
  const show = (text: string) => void process.stdout.write(text);
  const { ok } = await run('playwright', ['test', ...options], env, { show });
  const { stats }: { stats?: { expected: number; unexpected: number } } = readReport(report);
  return counted(ok, '', stats?.expected, stats?.unexpected);
};

/** One after the other: each reuses what the one before it translated. */
async function inTurn<Build>(
  builds: readonly Build[],
  check: (build: Build) => Promise<Result>,
): Promise<Result> {
  const results: Result[] = [];
  for (const build of builds) results.push(await check(build));
  return sum(results);
}

async function vitest(name: string, options: readonly string[]): Promise<Result> {
  const report = `.cache/${name}.json`;
  rmSync(report, { force: true });
  const { ok, output } = await run('vitest', [
    'run',
    '--reporter=minimal',
    '--reporter=json',
    `--outputFile.json=${report}`,
    ...options,
  ]);
  const counts: { numPassedTests?: number; numFailedTests?: number } = readReport(report);
  return counted(ok, output, counts.numPassedTests, counts.numFailedTests);
}

function readReport(file: string) {
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {};
}

/** A program may fail without a failing test, when a test file does not even load. */
function counted(ok: boolean, output: string, passed = 0, failed = 0): Result {
  return { passed, failed: ok ? failed : Math.max(failed, 1), output };
}

function single({ ok, output }: { ok: boolean; output: string }): Result {
  return ok ? { passed: 1, failed: 0, output } : { passed: 0, failed: 1, output };
}

function fromFaults(faults: string[]): Result {
  return single({ ok: faults.length === 0, output: faults.join('\n') });
}

function sum(results: readonly Result[]): Result {
  return {
    passed: results.reduce((total, { passed }) => total + passed, 0),
    failed: results.reduce((total, { failed }) => total + failed, 0),
    output: results.flatMap(({ output }) => output || []).join('\n'),
  };
}
