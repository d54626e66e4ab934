/*
 * Checks how datapoints are put into words, icons and colours, and which reason is given when one
 * takes no command. The points come from fake channels that pass through the real parser, so a
 * test names just the fields that matter and the rest are the defaults of the fake. The language
 * is shared state: expectations start out in Persian, and a test that switches it relies on the
 * reset after each test.
 */
import { afterEach, expect, it, vi } from 'vitest';
import type { PlainRecord } from '../../../../core/model/types';
import { localeStore } from '../../../../i18n/localeStore';
import { lightTheme } from '../../../../theme/palettes';
import { gatewayChannels } from '../fakeGateway';
import { parseModbusGatewayChannels } from '../model/gatewayModel';
import { findModbusGatewayOption } from '../model/points';
import {
  disabledReasonKey,
  draftOf,
  formatValue,
  optionVisual,
  type TileSituation,
  visualOf,
} from './pointPresentation';

// Vitest lifts this call above the imports, so the modules under test already load with the mock
// in place.
vi.mock('../../../../platform/buildSettings');

// The store outlives a single test; without this, a case that ended in English would make the next
// one fail on its Persian text.
afterEach(() => localeStore.setLocale('fa'));

/**
 * Starts from a writable number with value 10 and unit %, and overrides the given fields.
 */
const point = (fields: PlainRecord) =>
  parseModbusGatewayChannels(gatewayChannels([fields])).points[0]!;
const option = { value: 'a', label: 'Away', icon: 'fan', color: '#DC2626' };
/**
 * Twenty digits are more than a JavaScript number can hold exactly, so the value stays text and
 * must come out digit for digit, without separators.
 */
const LONG = '12345678901234567890';

it.each<[PlainRecord, string, string]>([
  [{ value: 1234.5, decimals: 2 }, '1,234.50', '۱٬۲۳۴٫۵۰'],
  [{ value: LONG }, LONG, '۱۲۳۴۵۶۷۸۹۰۱۲۳۴۵۶۷۸۹۰'],
  [{ value: true, semantic: 'alarm' }, 'Alarm active', 'هشدار فعال'],
  [{ value: false }, 'Off', 'خاموش'],
  [{ value: 'a', options: [option] }, 'Away', 'Away'],
  [{ value: null }, '—', '—'],
])('writes %j in both languages', (fields, english, persian) => {
  const read = point(fields);
  // A function and not a string, so the same point is written anew after the language has changed.
  const write = () => formatValue(read, read.value, findModbusGatewayOption(read, read.value));
  expect(write()).toBe(persian);
  localeStore.setLocale('en');
  expect(write()).toBe(english);
});

// The number gets Persian digits and decimal sign but no separators, a text widget keeps its text
// as it is, and null becomes an empty draft.
it('offers a value for editing as people would type it', () => {
  expect(draftOf(point({}), 1234.5)).toBe('۱۲۳۴٫۵');
  expect(draftOf(point({ widget: 'text', value: '' }), 'v1.5')).toBe('v1.5');
  expect(draftOf(point({}), null)).toBe('');
});

it('takes the look that the gateway chose, as far as it can be seen', () => {
  const { accent } = lightTheme;
  expect(visualOf(point({ icon: 'pump' }), lightTheme)).toEqual({
    icon: 'water-pump',
    color: '#2563EB',
  });
  // An icon that the app does not have, and a colour that is lost on the background.
  const strange = point({ icon: 'Pump', color: '#FFFF00', semantic: 'flow' });
  // The icon lookup minds capitals, so "Pump" misses and the icon for flow steps in; the yellow
  // gives way to the accent.
  expect(visualOf(strange, lightTheme)).toEqual({ icon: 'water-outline', color: accent });
  const chosen = point({ value: 'a', options: [option] });
  // The look of the matching option wins over the colour that the point itself has.
  expect(visualOf(chosen, lightTheme)).toEqual({ icon: 'fan', color: '#DC2626' });
  const tile = visualOf(point({}), lightTheme);
  expect(optionVisual({ icon: '', color: '#FFFF00' }, tile, lightTheme)).toEqual(tile);
});

// In the last case the value is true, but its quality keeps it from being shown, so the alarm
// counts as unknown and not as on.
it.each([
  [true, 1, 'alert-outline', '#DC2626'],
  [false, 1, 'check-circle-outline', lightTheme.successText],
  [true, 3, 'help-circle-outline', lightTheme.textSecondary],
])('shows red for an alarm that is on: %s in quality %s', (value, quality, icon, color) => {
  const alarm = { semantic: 'alarm', widget: 'boolean', icon: 'alert-outline', color: '#DC2626' };
  expect(visualOf(point({ ...alarm, value, quality }), lightTheme)).toEqual({ icon, color });
});

it('gives the first reason why nothing can be done', () => {
  const situation: TileSituation = {
    barrier: null,
    transportReady: true,
    deviceOnline: true,
    locked: false,
  };
  // Fails on connection, value and quality at once, so the answer reveals which check comes first.
  const broken = point({ online: false, value: null, quality: 3 });
  // Strips the common prefix for short expectations; the key of a barrier does not contain it and
  // passes unchanged.
  const reason = (changed: Partial<TileSituation>, of = broken) =>
    disabledReasonKey(of, { ...situation, ...changed }).replace('modbusGateway.disabled', '');
  expect([
    reason({ barrier: 'access.view', transportReady: false }),
    reason({ transportReady: false, deviceOnline: false }),
    reason({ deviceOnline: false, locked: true }),
    reason({ locked: true }),
    reason({}),
    reason({}, point({ value: null, quality: 3 })),
    reason({}, point({ quality: 2 })),
  ]).toEqual([
    'access.view',
    'Transport',
    'DeviceOffline',
    'Locked',
    'Offline',
    'Unavailable',
    'Quality',
  ]);
});
