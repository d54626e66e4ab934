import { expect, it } from 'vitest';
import { isTimeNumber, settledField, shownField, typeInto } from './timeField';

it('leaves a field alone under typing fingers, and follows the time otherwise', () => {
  const typed = typeInto(settledField(7), '2', 23);
  expect(typed).toEqual({ text: '2', value: 2 });
  const impossible = typeInto(typed, '24', 23);
  expect(isTimeNumber(impossible.text, 23)).toBe(false);
  // The time still has 2; a minute that carries makes it 3.
  expect(shownField(impossible, 2, false).text).toBe('24');
  expect(shownField(impossible, 3, true).text).toBe('24');
  expect(shownField(impossible, 3, false).text).toBe('03');
  expect(isTimeNumber('', 23)).toBe(false);
});
