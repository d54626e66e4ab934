import { globSync, readFileSync } from 'node:fs';
import path from 'node:path';

/** From the ground up. A file imports from its own floor or from below. */
type Floors = readonly (readonly string[])[];

/** The folders of src/. */
const HOUSE: Floors = [
  ['platform', 'i18n'],
  ['core'],
  ['theme'],
  ['ui'],
  ['devices'],
  ['auth', 'home', 'media', 'products', 'admin', 'scenes'],
  ['panel'],
  ['app'],
];
/** What stands in src/core/. */
const CORE: Floors = [
  ['model', 'flags', 'notices', 'routes'],
  ['shapes', 'firmwareGate'],
  ['config', 'storage'],
  ['session'],
  ['family'],
  ['panel'],
  ['api', 'restartApp'],
  ['selection', 'socket', 'language', 'useCanOpen'],
];
/** These two import from no other folder of src/, not even from each other. */
const ALONE = ['platform', 'i18n'];

const IMPORT = /(?:from|import|mock)\s*\(?\s*'(\.[^']*)'/g;

const isTest = (file: string) => file.endsWith('.test.ts');
/** Tests may start the local cloud. */
const meetsCloud = (file: string, place: string) =>
  isTest(file) && place.startsWith(`cloud${path.sep}`);

const folderOf = (file: string) => file.split(path.sep)[1] ?? '';
/** A folder or a single file of src/core/. */
const roomOf = (file: string) => path.parse(file.split(path.sep)[2] ?? '').name;
const floorOf = (floors: Floors, name: string) => floors.findIndex((floor) => floor.includes(name));
const isBelow = (floors: Floors, from: string, to: string) =>
  floorOf(floors, to) <= floorOf(floors, from);

/** May a file of src/ import this relative address? */
export function mayImport(file: string, address: string): boolean {
  const from = folderOf(file);
  const place = path.join(path.dirname(file), address);
  const to = folderOf(place);
  if (!place.startsWith(`src${path.sep}`)) return meetsCloud(file, place);
  if (from !== to) return !ALONE.includes(from) && isBelow(HOUSE, from, to);
  // Tests bring in whatever their subject meets in the app.
  return from !== 'core' || isTest(file) || isBelow(CORE, roomOf(file), roomOf(place));
}

function isHomeless(file: string): boolean {
  if (folderOf(file) === 'core' && !isTest(file)) return floorOf(CORE, roomOf(file)) < 0;
  return floorOf(HOUSE, folderOf(file)) < 0;
}

/** One line for each import that reaches up, or out of src/. */
export function upwardImports(): string[] {
  return globSync('src/**/*.{ts,tsx}').flatMap((file) => {
    if (isHomeless(file)) return [`${file} stands on no floor`];
    return [...readFileSync(file, 'utf8').matchAll(IMPORT)]
      .filter(([, address = '']) => !mayImport(file, address))
      .map(([, address]) => `${file} imports ${address}, which stands higher`);
  });
}
