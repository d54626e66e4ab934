import { globSync, readFileSync } from 'node:fs';
import path from 'node:path';

/** The folders of src/, from the ground up. A file imports from its own floor or from below. */
const FLOORS = [
  ['platform', 'i18n'],
  ['core'],
  ['theme'],
  ['ui'],
  ['devices'],
  ['auth', 'home', 'media', 'products', 'admin', 'scenes'],
  ['panel'],
  ['app'],
];
/** These two draw nothing from any neighbour. */
const ALONE = ['platform', 'i18n'];

const IMPORT = /(?:from|import|mock)\s*\(?\s*'(\.[^']*)'/g;

/** Tests may start the local cloud. */
const meetsCloud = (file: string, place: string) =>
  file.endsWith('.test.ts') && place.startsWith(`cloud${path.sep}`);

const folderOf = (file: string) => file.split(path.sep)[1] ?? '';
const floorOf = (folder: string) => FLOORS.findIndex((floor) => floor.includes(folder));

/** May a file of src/ import this relative address? */
export function mayImport(file: string, address: string): boolean {
  const from = folderOf(file);
  const place = path.join(path.dirname(file), address);
  const to = folderOf(place);
  if (!place.startsWith(`src${path.sep}`)) return meetsCloud(file, place);
  return from === to || (!ALONE.includes(from) && floorOf(to) <= floorOf(from));
}

/** One line for each import that reaches up, or out of src/. */
export function upwardImports(): string[] {
  return globSync('src/**/*.{ts,tsx}').flatMap((file) => {
    if (floorOf(folderOf(file)) < 0) return [`${file} stands on no floor`];
    return [...readFileSync(file, 'utf8').matchAll(IMPORT)]
      .filter(([, address = '']) => !mayImport(file, address))
      .map(([, address]) => `${file} imports ${address}, which stands higher`);
  });
}
