// Plain JavaScript: the library has no types. A process of its own, since Metro reads its configuration
// without waiting for anything.
import { readFileSync, writeFileSync } from 'node:fs';
import subsetFont from 'subset-font';

const [font, letters, file] = process.argv.slice(2);
writeFileSync(file, await subsetFont(readFileSync(font), letters, { noHinting: true }));
