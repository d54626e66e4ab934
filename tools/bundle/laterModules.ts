import { globSync } from 'node:fs';
import path from 'node:path';
import { firstLoad, importsOf, type Platform } from './imports.ts';

const packageOf = (address: string) =>
  address.split('/', address.startsWith('@') ? 2 : 1).join('/');

/**
 * The files of the screens that come later, and of the packages that they alone need, in the form that
 * Metro asks for. They run as a whole when a screen is fetched ahead: whoever opens it waits for none.
 */
export function laterModules(platform: Platform): Record<string, true> {
  const first = firstLoad(platform);
  const packages = new Set([...first.keys()].map(packageOf));
  const later = globSync('src/**/*.{ts,tsx}', { exclude: ['**/*.test.*'] }).filter(
    (file) => !first.has(file),
  );
  const theirs = new Set(
    later
      .flatMap((file) => importsOf(file, platform))
      .filter((address) => !address.startsWith('src/') && !packages.has(packageOf(address)))
      .map((address) => `node_modules/${packageOf(address)}/**/*.{js,ts,tsx}`),
  );
  const files = [...later, ...[...theirs].flatMap((pattern) => globSync(pattern))];
  return Object.fromEntries(files.map((file) => [path.resolve(file), true]));
}
