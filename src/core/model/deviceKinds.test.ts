import { expect, it } from 'vitest';
import { commandFieldsOf, deviceKindOf } from './deviceKinds';

it.each([
  [{ ui_type: 13 }, 'dimmer', 'lights'],
  [{ ui_type: 23 }, 'boiler', 'climate'],
  [{ ui_type: '7' }, 'curtain', 'curtains'],
  [{ product: { ui_type: 9 } }, 'lightStrip', 'lights'],
  [{ ui_type: '', product: { ui_type: 7 } }, 'curtain', 'curtains'],
  [{ ui_type: 'x', product: { ui_type: 0 } }, 'plug', 'outlets'],
  [{ ui_type: 30 }, 'gateway', 'other'],
  [{ product: { key: 'modbus_gateway' } }, 'gateway', 'other'],
  [{ product: { key: 'modbus_gateway_kelvo' } }, 'gateway', 'other'],
  [{ ui_type: 2.5 }, 'unknown', 'other'],
  [{ ui_type: { toString: 1 } }, 'unknown', 'other'],
  [{ ui_type: -1 }, 'unknown', 'other'],
  [{}, 'unknown', 'other'],
])('takes %j for a device of kind "%s", among the %s', (device, name, category) => {
  expect(deviceKindOf({ device })).toMatchObject({ name, category });
});

it('knows what each channel of a mixed device takes', () => {
  const kind = deviceKindOf({ device: { ui_type: 24 } });
  const fields = [0, 1, 2, 3, undefined].map((index) => commandFieldsOf(kind, index));
  expect(fields.map((entry) => entry && Object.keys(entry).join(' '))).toEqual([
    'value',
    'value',
    'value duration',
    null,
    null,
  ]);
});
