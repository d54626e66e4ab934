import { describe, expect, it } from 'vitest';
import {
  applySettingsFeedback,
  normalizeSetting,
  readSettingsFeedback,
  registrationSettingsSpec,
} from './settings';

const device = (ui_type: number, settings = {}) => ({
  pk: 1,
  name: 'Lamp',
  device: { pk: 2, device_id: 'a', ui_type, settings, channels: [] },
});

it.each([
  ['lock', true, 1],
  ['lock', 0, 0],
  ['lock', '1', undefined],
  ['backlight', 100, 100],
  ['backlight', 101, undefined],
  ['backlight', '5', undefined],
  ['backlight', -1, undefined],
  ['theme', 2, 2],
  ['theme', 3, undefined],
  ['autoon', 7.5, undefined],
  ['toString', 1, undefined],
])('%s %j is read as %j', (field, value, normal) => {
  expect(normalizeSetting(field, value)).toBe(normal);
});

it.each([
  [0, 'lock networkled backlight localapi'],
  [24, 'lock networkled backlight localapi pushbutton holdbutton presshold'],
  [12, 'lock networkled backlight localapi autoon'],
  [6, 'lock networkled backlight localapi sleep theme'],
  [25, 'lock networkled'],
  [29, 'lock localapi'],
  [30, 'lock networkled backlight localapi'],
  [99, 'lock networkled backlight localapi'],
])('type %s lets change: %s', (uiType, fields) => {
  expect(registrationSettingsSpec(device(uiType)).editable.join(' ')).toBe(fields);
});

it('a hotel controller is never quite dark', () => {
  expect([0, 25, 27].map((type) => registrationSettingsSpec(device(type)).brightnessMin)).toEqual([
    0, 1, 1,
  ]);
});

describe('feedback', () => {
  it('is refused whole for one invalid supported value', () => {
    const feedback = { lock: 1, backlight: 250 };
    expect(readSettingsFeedback(device(0), feedback)).toEqual({ ok: false });
    expect(readSettingsFeedback(device(29), feedback)).toEqual({
      ok: true,
      settings: { lock: 1 },
      complete: false,
    });
  });

  it.each([
    ['replaces the settings of most types', 0, { lock: 0 }, { lock: 0 }],
    ['is laid over those of a hotel controller', 25, { lock: 0 }, { lock: 0, networkled: 1 }],
    ['without a setting changes nothing', 0, {}, { lock: 1, networkled: 1 }],
    ['that is a list changes nothing', 0, [1], { lock: 1, networkled: 1 }],
  ])('%s', (_, uiType, feedback, settings) => {
    const held = device(uiType, { lock: 1, networkled: 1 });
    expect(applySettingsFeedback(held, feedback).device.settings).toEqual(settings);
  });
});
