import path from 'node:path';
import { scriptForAndroid, type Edition } from '../../bundle/bundle.ts';
import { run } from '../../processes.ts';

const COMPILERS: Partial<Record<NodeJS.Platform, string>> = {
  darwin: 'osx-bin/hermesc',
  linux: 'linux64-bin/hermesc',
  win32: 'win64-bin/hermesc.exe',
};

/** Milliseconds after which the app runs in circles. */
const HANGS = 180_000;

interface Outcome {
  ok: boolean;
  output: string;
}

/** Bundles an edition for Android, compiles it for the engine that phones have, and starts it. */
export async function startOnAndroid(edition: Edition): Promise<Outcome[]> {
  const script = await scriptForAndroid(edition);
  if (!script.ok) return [script];

  const compiler = path.join(
    'node_modules/hermes-compiler/hermesc',
    COMPILERS[process.platform] ?? '',
  );
  // Optimising takes five times as long and finds no more faults.
  const compilation = ['-O0', '-w', '-emit-binary', '-out', `${script.file}.hbc`, script.file];
  const phone = path.join(import.meta.dirname, 'phone.ts');
  return Promise.all([
    run(compiler, compilation),
    run(process.execPath, [phone, edition, script.file], {}, { timeout: HANGS }),
  ]);
}
