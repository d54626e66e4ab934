import { expect, it } from 'vitest';
import { quotedWords } from './usedGlyphs.ts';

it('finds an icon however it is quoted', () => {
  const source = `<AppIcon name="power-plug" /> { icon: 'sine-wave' } \`home\` 'two words'`;
  expect(quotedWords(source)).toEqual(['power-plug', 'sine-wave', 'home']);
});
