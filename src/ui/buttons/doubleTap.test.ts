import { expect, it } from 'vitest';
import { createTaps } from './doubleTap';

const touch = (x: number, began: number, at = began) => ({ x, y: 300, began, at });

/** Each tap is a control, the time when the finger comes down, its place and how long it stays. */
function actedAfter(sequence: string): string {
  const taps = createTaps();
  return sequence
    .split(', ')
    .map((tap) => tap.split(' '))
    .filter(([control = '', time, place = 100, stay = 60]) => {
      const [began, x] = [Number(time), Number(place)];
      const isMeant = taps.begins(control, touch(x, began));
      expect(taps.ends(control, touch(x, began, began + Number(stay)))).toBe(isMeant);
      return isMeant;
    })
    .map(([control]) => control)
    .join(', ');
}

it.each([
  ['one switch twice', 'lamp 0, lamp 120', 'lamp, lamp'],
  ['what came under the finger', 'delete 0, accept 200', 'delete'],
  ['the same, as late as people tap twice', 'delete 0, accept 510', 'delete'],
  ['a finger that strays', 'delete 0, accept 200 120', 'delete'],
  ['a second tap that lasts', 'delete 0, accept 200 100 900', 'delete'],
  ['a second thought', 'delete 0, accept 560', 'delete, accept'],
  ['a neighbour', 'lamp 0, fan 80 144', 'lamp, fan'],
  ['three taps', 'delete 0, accept 350, accept 700', 'delete'],
  ['a second thought after two taps', 'delete 0, accept 200, accept 760', 'delete, accept'],
])('lets act what was meant: %s', (_, sequence, acted) => {
  expect(actedAfter(sequence)).toBe(acted);
});

it('does not take the beginning of a scroll for a tap', () => {
  const taps = createTaps();
  taps.begins('row', touch(100, 0));
  expect(taps.begins('next row', touch(100, 300))).toBe(true);
});

it('judges a click on what the finger did not come down on', () => {
  const taps = createTaps();
  taps.begins('beside the sheet', touch(100, 0));
  taps.ends('beside the sheet', touch(100, 0, 50));
  expect(taps.ends('lamp', touch(100, 0, 51))).toBe(false);
});
