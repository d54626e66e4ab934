import { existsSync, globSync, mkdirSync, writeFileSync } from 'node:fs';

/**
 * Writes a TypeScript project that holds everything, and a file in which every `.web.ts` twin must
 * stand in for its sibling: what Android offers, the browser offers with the same types.
 */
export function writeTypeProject(): string {
  const twins = globSync('src/**/*.web.{ts,tsx}').map((file) =>
    file.replace(/\.tsx?$/, '').replaceAll('\\', '/'),
  );
  const lines = twins.map((twin, index) => {
    const sibling = twin.replace(/\.web$/, '');
    if (!existsSync(`${sibling}.ts`) && !existsSync(`${sibling}.tsx`)) {
      throw new Error(`${twin} has no sibling for Android`);
    }
    return (
      `declare const web${index}: typeof import('../../${twin}');\n` +
      `export const android${index}: typeof import('../../${sibling}') = web${index};\n`
    );
  });
  mkdirSync('.cache/types', { recursive: true });
  writeFileSync('.cache/types/twins.ts', lines.join('\n'));
  writeFileSync(
    '.cache/types/tsconfig.json',
    JSON.stringify({
      extends: '../../tsconfig.json',
      include: ['twins.ts', ...['*.ts', 'src', 'cloud', 'tools', 'e2e'].map((at) => `../../${at}`)],
    }),
  );
  return '.cache/types';
}
