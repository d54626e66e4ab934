import { expect, it } from 'vitest';
import { DEVICE_KINDS as CLOUD_KINDS } from '../../../cloud/devices/kinds';
import { commandFieldsOf, DEVICE_KINDS, deviceKindOf } from './deviceKinds';

it.each([
  [{ ui_type: 13 }, 'singleDimmer', 'lights'],
  [{ ui_type: 23 }, 'boiler', 'climate'],
  [{ ui_type: '7' }, 'curtain', 'curtains'],
  [{ product: { ui_type: 9 } }, 'rgbStrip', 'lights'],
  [{ ui_type: '', product: { ui_type: 7 } }, 'curtain', 'curtains'],
  [{ ui_type: 'x', product: { ui_type: 0 } }, 'plug', 'outlets'],
  [{ ui_type: 30 }, 'modbus', 'other'],
  // Some gateways tell the number of a switch or a plug.
  [{ ui_type: 1, product: { key: 'modbus_gateway', ui_type: 1 } }, 'modbus', 'other'],
  [{ ui_type: 0, product: 'modbus_gateway' }, 'modbus', 'other'],
  [{ product: { product_key: 'modbus_gateway_kelvo' } }, 'modbus', 'other'],
  [{ ui_type: 8, product: { identifier: 'modbus_gateway' } }, 'modbus', 'other'],
  [{ product: { key: null, slug: 'modbus_gateway' } }, 'modbus', 'other'],
  [{ ui_type: 1, product: { key: 'switch1', slug: 'modbus_gateway' } }, 'switch1', 'lights'],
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

// The local cloud stands for a service of its own, and shares no code with the app.
it.each(DEVICE_KINDS.map((kind, uiType) => [kind.name, uiType, kind] as const))(
  'the local cloud has the same "%s", as ui_type %i',
  (name, uiType, kind) => {
    const simulated = CLOUD_KINDS[uiType];
    expect(simulated?.key).toBe(kind.products?.[0] ?? name);
    expect(simulated?.settings.toSorted()).toEqual(kind.settings.toSorted());
    for (const [index, { accepts }] of simulated?.channels.entries() ?? []) {
      const fields = commandFieldsOf(kind, index);
      const taken = Object.entries(accepts).filter(([, { unreported }]) => !unreported);
      const known = fields ? Object.keys(fields) : kind.sendsWholeRecord ? kind.ownCommands : [];
      expect(taken.map(([key]) => key).toSorted()).toEqual(known?.toSorted());
      for (const [key, { low, high, managedFrom }] of taken) {
        const field = fields?.[key];
        if (!field) continue;
        expect([key, field.managedFrom]).toEqual([key, managedFrom]);
        // The app has to show whatever the device can be set to.
        expect(field.reportedMin ?? field.min, key).toBeLessThanOrEqual(low);
        expect(field.max, key).toBeGreaterThanOrEqual(high);
      }
    }
  },
);
