import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';

export type Platform = 'web' | 'android';

const IMPORT =
  /^(?:import\s+(?!type\s)(?:[^';]*?\sfrom\s+)?|export\s+(?:\*|\{[^}]*\})\s*from\s+)'([^']+)'/gm;

/** The first that exists is taken. */
const ENDINGS: Record<Platform, string[]> = {
  web: ['.web.ts', '.web.tsx', '.ts', '.tsx'],
  android: ['.ts', '.tsx'],
};

/** The files and packages that run with a file of the app. Packages have none that is known here. */
export function importsOf(file: string, platform: Platform): string[] {
  if (!existsSync(file)) return [];
  return [...readFileSync(file, 'utf8').matchAll(IMPORT)].flatMap(([, address = '']) => {
    if (!address.startsWith('.')) return address;
    const place = path.join(path.dirname(file), address);
    return ENDINGS[platform].map((ending) => place + ending).find((name) => existsSync(name)) ?? [];
  });
}

/** What loads before the first screen, each file and package with the file that imports it. */
export function firstLoad(platform: Platform = 'web'): Map<string, string> {
  const found = new Map([['index.ts', '']]);
  // The map grows while it is read.
  for (const file of found.keys()) {
    for (const next of importsOf(file, platform)) if (!found.has(next)) found.set(next, file);
  }
  return found;
}
