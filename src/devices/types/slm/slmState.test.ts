import { expect, it } from 'vitest';
import { readSlmState, slmStatus } from './slmState';

it.each([
  [{ value: 1, noise: 70, sensitivity: 70 }, 'home.slmAboveLimit'],
  [{ value: 1, noise: 69.96, sensitivity: 70 }, 'home.slmWithinLimit'],
  [{ value: 0, noise: 90, sensitivity: 70 }, 'home.slmInactive'],
  [{ value: 1, sensitivity: 70 }, 'home.slmUnavailable'],
  [{ value: 1, noise: '', sensitivity: 0 }, 'home.slmUnavailable'],
])('says of %j: %s', (data, text) => {
  const state = readSlmState(data);
  expect(slmStatus(state).text).toBe(text);
  expect(state.exceeded).toBe(text === 'home.slmAboveLimit');
});

it('starts the slider in the middle, and never outside of it', () => {
  const places = [undefined, 300, 40].map(
    (sensitivity) => readSlmState({ sensitivity }).sliderValue,
  );
  expect(places).toEqual([50, 255, 40]);
});
