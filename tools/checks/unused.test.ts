import { expect, it } from 'vitest';
import { unusedExports } from './unused.ts';

it('finds what nobody uses, or tests alone', () => {
  const sources = {
    'src/lamp.ts': [
      'export function dim() {}',
      'export const twinned = 1;',
      'export function tested() {}',
      'export interface Lamp {}',
      'export const lit = (lamp: Lamp) => lamp;',
    ].join('\n'),
    'src/lamp.web.ts': 'export const twinned = 2;',
    'src/lamp.test.ts': "import { tested } from './lamp'; tested();",
    'src/room.ts': "import { lit } from './lamp'; // Unlike dim().",
    'src/fakeLamp.ts': 'export const fakeLamp = {};',
    'src/room.test.ts': "import { fakeLamp } from './fakeLamp';",
  };
  expect(unusedExports(new Map(Object.entries(sources)))).toEqual([
    'src/lamp.ts exports dim, which nobody uses',
    'src/lamp.ts exports twinned, which nobody uses',
    'src/lamp.ts exports tested, which tests alone use',
    'src/lamp.web.ts exports twinned, which nobody uses',
  ]);
});
