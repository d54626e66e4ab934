import { execFileSync } from 'node:child_process';
import { globSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import path from 'node:path';

const ALL = 'node_modules/@expo/vector-icons/build/vendor/react-native-vector-icons';
const CUT_FONT = path.join(import.meta.dirname, 'cutFont.mjs');
const QUOTED = /['"`]([a-z0-9-]+)['"`]/g;

/** Whose icons only the app itself names. Those of MaterialIcons come from the service as well. */
const FAMILIES = ['MaterialCommunityIcons', 'Ionicons'];

/** The words that stand alone between quotes: every icon in use is among them. */
export function quotedWords(text: string): string[] {
  return [...text.matchAll(QUOTED)].map(([, word = '']) => word);
}

/**
 * Writes the families' lists and fonts down to the icons that the sources name: they hold ten thousand,
 * and all of them would load with the first screen. Answers which file stands for which.
 */
export function writeUsedGlyphs(folder: string): Map<string, string> {
  const words = new Set(
    globSync('src/**/*.{ts,tsx}').flatMap((file) => quotedWords(readFileSync(file, 'utf8'))),
  );
  mkdirSync(folder, { recursive: true });
  const files = new Map<string, string>();
  function make(place: string, write: (file: string) => void): void {
    const file = path.resolve(folder, path.basename(place));
    // Another edition may be reading it: it gets the whole file, old or new.
    const fresh = `${file}.${process.pid}`;
    write(fresh);
    renameSync(fresh, file);
    files.set(place, file);
  }
  for (const family of FAMILIES) {
    const [list, font] = [`glyphmaps/${family}.json`, `Fonts/${family}.ttf`];
    const glyphs: Record<string, number> = JSON.parse(readFileSync(path.join(ALL, list), 'utf8'));
    const used = Object.entries(glyphs).filter(([glyph]) => words.has(glyph));
    make(list, (file) => writeFileSync(file, JSON.stringify(Object.fromEntries(used))));
    const letters = String.fromCodePoint(...used.map(([, code]) => code));
    make(font, (file) =>
      execFileSync(process.execPath, [CUT_FONT, path.join(ALL, font), letters, file]),
    );
  }
  return files;
}
