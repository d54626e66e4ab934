import { expect, it } from 'vitest';
import { createTaps } from './doubleTap';

const GROUND = 'ground';

/**
 * Each tap is a control, with a "!" while it is disabled, the time when the finger comes down, its place
 * and how long it stays. A browser tells of a tap before the control does, a phone afterwards.
 */
function actedAfter(sequence: string, isBrowser: boolean): string {
  const taps = createTaps();
  return sequence
    .split(', ')
    .map((tap) => tap.split(' '))
    .filter(([control = '', time, place = 100, stay = 60]) => {
      const [began, x] = [Number(time), Number(place)];
      const lifted = { x, y: 300, at: began + Number(stay) };
      taps.touches({ x, y: 300, at: began });
      if (control === 'scroll') return false;
      const isOut = control.endsWith('!');
      if (isOut) taps.finds(control.slice(0, -1));
      const isControl = !isOut && control !== GROUND;
      const isMeant = isControl && taps.begins(control);
      if (isBrowser) taps.lifts(lifted);
      if (isControl) expect(taps.ends(control, lifted)).toBe(isMeant);
      if (!isBrowser) taps.lifts(lifted);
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
  ['a button that rose with the keyboard', 'ground 0, save 200', ''],
  ['a device under a window that has gone', 'close 0, ground 200, lamp 400', 'close'],
  ['the end of a scroll', 'scroll 0, lamp 100', 'lamp'],
  ['what a scroll has brought', 'lamp 0, scroll 150, fan 350', 'lamp, fan'],
  ['a button that was missed', 'ground 0 100, save 300 114', 'save'],
  ['a switch that was not ready yet', 'lamp! 0, lamp 300', 'lamp'],
  ['what came in place of one', 'save! 0, lamp 300', ''],
  ['a text field that came under the finger', 'next 0, ground 200, next 300', 'next, next'],
])('lets act what was meant: %s', (_, sequence, acted) => {
  expect([actedAfter(sequence, true), actedAfter(sequence, false)]).toEqual([acted, acted]);
});

it('takes steady taps for single ones, at any pace', () => {
  for (let pace = 250; pace <= 600; pace += 10) {
    // Each screen has a way back of its own.
    const steps = Array.from({ length: 12 }, (_, step) => `screen${step} ${step * pace}`);
    const acted = actedAfter(steps.join(', '), true).split(', ');
    expect(acted.length, `${pace} ms`).toBeGreaterThanOrEqual(3);
  }
});

it('judges a click on what the finger did not come down on', () => {
  const taps = createTaps();
  taps.touches({ x: 100, y: 300, at: 0 });
  taps.begins('beside the sheet');
  taps.ends('beside the sheet', { x: 100, y: 300, at: 50 });
  expect(taps.ends('lamp', { x: 100, y: 300, at: 51 })).toBe(false);
});
