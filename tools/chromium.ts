import { accessSync, constants } from 'node:fs';
import path from 'node:path';
import { chromium } from '@playwright/test';
import { run } from './processes.ts';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

/** The browser for the journeys: the one that CHROMIUM names, the first on PATH, or Playwright's own. */
export function findChromium(): string | undefined {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  const folders: string[] = (process.env.PATH ?? '').split(path.delimiter);
  const onPath = NAMES.flatMap((name) => folders.map((folder) => path.join(folder, name)));
  return [...onPath, chromium.executablePath()].find(isProgram);
}

/** Answers what went wrong, or nothing. */
export async function installChromium(): Promise<string | undefined> {
  console.log('No Chromium found: installing one …');
  const isDebian = isProgram('/usr/bin/apt-get') && process.getuid?.() === 0;
  const steps = isDebian
    ? [
        ['apt-get', 'update'],
        ['apt-get', 'install', '--yes', '--no-install-recommends', 'chromium'],
      ]
    : [['playwright', 'install', 'chromium']];
  for (const [program = '', ...options] of steps) {
    const { ok, output } = await run(program, options, { DEBIAN_FRONTEND: 'noninteractive' });
    if (!ok) {
      return `${output}\nThere is no Chromium for the journeys. Install one, or name it: CHROMIUM=<file> npm test`;
    }
  }
  return undefined;
}

function isProgram(file: string): boolean {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
