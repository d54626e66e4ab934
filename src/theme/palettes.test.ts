import { expect, it, vi } from 'vitest';
import { getTheme } from './palettes';

vi.mock('../platform/buildSettings');
vi.mock('../platform/dataStore');
vi.mock('../platform/secureStore');

it.each([
  [undefined, '#0048BA', '#3F7CDD'],
  ['', '#0048BA', '#3F7CDD'],
  [' #123 ', '#112233', '#407FBF'],
  ['#0048BA', '#0048BA', '#3F7CDD'],
  ['#0048BA80', '#0048BA80', '#3F7CDD'],
  ['tomato', 'tomato', 'tomato'],
])('brand colour %j is %s in light and %s in dark', (primary_color, light, dark) => {
  expect(getTheme('light', { primary_color }).accent).toBe(light);
  expect(getTheme('dark', { primary_color }).accent).toBe(dark);
});

it('has a second accent of its own, and the light palette for any other scheme', () => {
  expect(getTheme('dark', {}).accentSecondary).toBe('#33DBC3');
  expect(getTheme('system', {})).toEqual(getTheme('light', {}));
});

it('writes on the accent in a colour that can be read there', () => {
  const onAccent = (scheme: string, primary_color: string) =>
    getTheme(scheme, { primary_color }).onAccent;
  expect(['light', 'dark'].map((scheme) => onAccent(scheme, '#0048BA'))).toEqual([
    '#ffffff',
    '#ffffff',
  ]);
  expect(onAccent('light', '#097969')).toBe('#ffffff');
  expect(onAccent('dark', '#097969')).toBe('#0b0f14');
});
