import { describe, expect, it } from 'vitest';
import { adjustColorForDark, normalizeColor, textTone, withAlpha } from './color';

describe('a colour with an alpha', () => {
  it.each([
    ['three digits', '#04B', '#0044BB', '#0044BB12'],
    ['six digits', '#0048BA', '#0048BA', '#0048BA12'],
    ['eight digits', '#0048BA80', '#0048BA80', '#0048BA12'],
    ['blanks around it', ' #0048ba\n', '#0048ba', '#0048ba12'],
    ['no hex colour', ' tomato ', 'tomato', 'tomato'],
  ])('%s', (_, value, normalized, tinted) => {
    expect(normalizeColor(value)).toBe(normalized);
    expect(withAlpha(value, 0x12)).toBe(tinted);
  });

  it('writes two digits for small alphas', () => {
    expect(withAlpha('#ffffff', 8)).toBe('#ffffff08');
  });
});

describe('a colour on a dark background', () => {
  it.each([
    ['#0048BA', '#3F7CDD'],
    ['#097969', '#33DBC3'],
    ['#123', '#407FBF'],
    ['#0048BA80', '#3F7CDD'],
    ['#000', '#7C7C7C'],
    ['#ffffff', '#B6B6B6'],
    ['tomato', 'tomato'],
    ['#1234', '#1234'],
  ])('%s becomes %s', (value, adjusted) => {
    expect(adjustColorForDark(value)).toBe(adjusted);
  });

  it('stops getting lighter near white when the contrast cannot be reached', () => {
    expect(adjustColorForDark('#000', { background: '#888', minContrast: 21 })).toBe('#FAFAFA');
  });
});

it.each([
  ['an orange on white', '#ffffff', '#FF9900'],
  ['a green on a light grey', '#f7f7f7', '#00CC00'],
  ['a red on white', '#ffffff', '#ff4444'],
  ['a dark blue on black', '#0b0f14', '#0048BA'],
])('makes text of %s readable, in the same hue', (_, background, color) => {
  const text = textTone(background, color);
  expect(text).not.toBe(color);
  // What can be read is left alone.
  expect(textTone(background, text)).toBe(text);
});
