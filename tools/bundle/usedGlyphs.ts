import { globSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import path from 'node:path';

const ALL = 'node_modules/@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps';
const QUOTED = /['"`]([a-z0-9-]+)['"`]/g;

/** Whose icons only the app itself names. Those of MaterialIcons come from the service as well. */
const FAMILIES = ['MaterialCommunityIcons', 'Ionicons'];

/** The words that stand alone between quotes: every icon in use is among them. */
export function quotedWords(text: string): string[] {
  return [...text.matchAll(QUOTED)].map(([, word = '']) => word);
}

/**
 * Writes the families' lists down to the icons that the sources name: they hold ten thousand, and all
 * of them would load with the first screen. Answers which list stands for which.
 */
export function writeUsedGlyphs(folder: string): Map<string, string> {
  const words = new Set(
    globSync('src/**/*.{ts,tsx}').flatMap((file) => quotedWords(readFileSync(file, 'utf8'))),
  );
  mkdirSync(folder, { recursive: true });
  return new Map(
    FAMILIES.map((family) => {
      const name = `${family}.json`;
      const glyphs: Record<string, number> = JSON.parse(readFileSync(path.join(ALL, name), 'utf8'));
      const used = Object.entries(glyphs).filter(([glyph]) => words.has(glyph));
      const file = path.resolve(folder, name);
      // Another edition may be reading it: it gets the whole file, old or new.
      writeFileSync(`${file}.${process.pid}`, JSON.stringify(Object.fromEntries(used)));
      renameSync(`${file}.${process.pid}`, file);
      return [`glyphmaps/${name}`, file];
    }),
  );
}
