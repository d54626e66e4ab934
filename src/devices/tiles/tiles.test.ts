import { afterEach, expect, it } from 'vitest';
import { localeStore } from '../../i18n/localeStore';
import { channelDisplayName } from './channelDisplayName';
import { channelTileState } from './channelTileState';
import { formatDeviceMetric } from './deviceMetric';
import { physicalGridRows } from './physicalGridRows';

afterEach(() => localeStore.setLocale('fa'));

const tile = (value: unknown, input: Partial<Parameters<typeof channelTileState>[0]> = {}) =>
  channelTileState({ channel: { data: value === undefined ? {} : { value } }, ...input });

const unknown = { on: false, canPress: false, stateKey: 'home.stateUnknown' };

it.each<[unknown, object]>([
  [0, { on: false, canPress: true, next: 1, stateKey: 'public.off' }],
  [false, { on: false, canPress: true, next: 1, stateKey: 'public.off' }],
  [1, { on: true, canPress: true, next: 0, stateKey: 'public.on' }],
  [true, { on: true, canPress: true, next: 0, stateKey: 'public.on' }],
  ['1', unknown],
  [2, unknown],
  [null, unknown],
  [undefined, unknown],
])('reads an output that reports %j', (value, expected) => {
  expect(tile(value)).toMatchObject(expected);
});

it('always lets a pulse be asked for, and never shows it as on', () => {
  for (const value of [undefined, 0, 1]) {
    expect(tile(value, { momentary: true })).toMatchObject({ on: false, canPress: true, next: 1 });
  }
});

it.each([
  [{ pending: true }, 'home.commandPending', true],
  [{ error: 'timed_out' }, 'home.commandTimedOut', true],
  [{ error: 'cancelled' }, 'home.commandCancelled', true],
  [{ error: true }, 'home.commandFailed', true],
  [{ disabled: true }, 'public.off', false],
  [{ momentary: true }, 'home.wcPulseTrigger', true],
  [{ momentary: true, unconfirmed: true, dispatched: true }, 'home.wcPulseSent', true],
  [{ momentary: true, unconfirmed: true }, 'home.wcPulseNotConfirmed', true],
] as const)('says how %j stands', (input, stateKey, canPress) => {
  expect(tile(0, input)).toMatchObject({ stateKey, canPress });
});

it('names a channel, or counts it from one', () => {
  expect(channelDisplayName({ name: ' Lamp ', index: 1 })).toBe('Lamp');
  expect(channelDisplayName({ name: ' ', index: 2 })).toBe('کانال ۳');
  expect(channelDisplayName({})).toBe('کانال ۱');
});

it.each<[unknown, number, string]>([
  [220.46, 1, '220.5'],
  [1500.5, 0, '1,501'],
  [0.125, 2, '0.13'],
  ['12.5', 1, '12.5'],
  [0, 1, '0'],
  ...[null, undefined, '', ' ', 'abc', {}, [], NaN].map((value): [unknown, number, string] => [
    value,
    1,
    '—',
  ]),
])('writes the reading %j', (value, digits, expected) => {
  localeStore.setLocale('en');
  expect(formatDeviceMetric(value, digits)).toBe(expected);
});

it.each([
  [
    5,
    4,
    false,
    [
      [0, 1, 2, 3],
      [4, null, null, null],
    ],
  ],
  [2, 4, false, [[0, 1]]],
  [2, 4, true, [[0, 1, null, null]]],
  [
    3,
    2.7,
    false,
    [
      [0, 1],
      [2, null],
    ],
  ],
  [2, NaN, true, [[0], [1]]],
  [2, -3, true, [[0], [1]]],
  [0, 3, true, []],
])('cuts %i items into %f columns', (length, columns, fixed, rows) => {
  const items = Array.from({ length }, (_, index) => index);
  expect(physicalGridRows(items, columns, fixed)).toEqual(rows);
});
