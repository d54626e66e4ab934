import { expect, it } from 'vitest';
import { createTaps } from './doubleTap';

type Tap = [control: string, at: number, x?: number, heldFor?: number];

/** Which of the controls acted. */
function after(...sequence: Tap[]): string[] {
  const taps = createTaps();
  return sequence.flatMap(([control, at, x = 100, heldFor = 60]) => {
    const counts = taps.begins(control, { x, y: 300, at });
    expect(taps.ends(control, { x, y: 300, at: at + heldFor })).toBe(counts);
    return counts ? [control] : [];
  });
}

it.each<[string, Tap[], string[]]>([
  [
    'one switch twice',
    [
      ['lamp', 0],
      ['lamp', 120],
    ],
    ['lamp', 'lamp'],
  ],
  [
    'what came under the finger',
    [
      ['delete', 0],
      ['accept', 200],
    ],
    ['delete'],
  ],
  [
    'the same as late as people double-tap',
    [
      ['delete', 0],
      ['accept', 510],
    ],
    ['delete'],
  ],
  [
    'a finger that rests on it',
    [
      ['delete', 0],
      ['accept', 200, 100, 900],
    ],
    ['delete'],
  ],
  [
    'a finger that strays',
    [
      ['delete', 0],
      ['accept', 200, 120],
    ],
    ['delete'],
  ],
  [
    'a second thought',
    [
      ['delete', 0],
      ['accept', 560],
    ],
    ['delete', 'accept'],
  ],
  [
    'a neighbour',
    [
      ['lamp', 0],
      ['fan', 80, 144],
    ],
    ['lamp', 'fan'],
  ],
  [
    'three taps',
    [
      ['delete', 0],
      ['accept', 350],
      ['accept', 700],
    ],
    ['delete'],
  ],
  [
    'a change of mind after two',
    [
      ['delete', 0],
      ['accept', 200],
      ['accept', 800],
    ],
    ['delete', 'accept'],
  ],
  [
    'the first control come back',
    [
      ['menu', 0],
      ['entry', 200],
      ['menu', 400],
    ],
    ['menu', 'menu'],
  ],
])('lets act what was meant: %s', (_, sequence, acted) => {
  expect(after(...sequence)).toEqual(acted);
});

it('does not take the start of a scroll for a tap', () => {
  const taps = createTaps();
  taps.begins('row', { x: 100, y: 300, at: 0 });
  expect(taps.begins('next row', { x: 100, y: 300, at: 300 })).toBe(true);
});

it('judges a click on what the finger never came down on', () => {
  const taps = createTaps();
  const place = { x: 100, y: 300 };
  taps.begins('beside the sheet', { ...place, at: 0 });
  taps.ends('beside the sheet', { ...place, at: 50 });
  expect(taps.ends('lamp', { ...place, at: 51 })).toBe(false);
});
