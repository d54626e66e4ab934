import { expect, it } from 'vitest';
import type { PlainRecord } from '../../../core/model/types';
import { datapointID, gatewayChannels } from '../../../devices/special/gateway/fakeGateway';
import { acceptModbusGatewayRegistration } from '../../../devices/special/gateway/model/gatewayModel';
import { commandFor, type Draft, operatorsFor, startPoint, targetFor } from './datapointChoice';

function pointsOf(...fields: PlainRecord[]) {
  const device = { channels: gatewayChannels(fields) };
  return acceptModbusGatewayRegistration(null, { pk: 30, device }).points;
}

it('chooses nothing for what was stored for a datapoint that has gone', () => {
  const points = pointsOf({}, {});
  const [first] = points;
  expect(startPoint(points, null, undefined)).toBe(`0:${first?.datapointId}`);
  const stored = { channelPk: 1001 };
  expect(startPoint(points, stored, datapointID(1))).toBe(`1:${datapointID(1)}`);
  expect(startPoint(points, stored, datapointID(7))).toBe('');
  expect(startPoint(points, stored, undefined)).toBe('');
});

const select = {
  widget: 'select',
  options: [{ value: 1, label: 'Auto', icon: '', color: '' }],
  value: 1,
};
const state = { widget: 'indicator', value: 'Running', writable: false };
const named = { ...select, widget: 'number' };
it.each<[string, PlainRecord, Draft, unknown, unknown]>([
  ['Persian digits', {}, '۲۵٫۵', 25.5, 25.5],
  ['no number', {}, 'warm', null, null],
  ['nothing', {}, '', null, null],
  ['too much', { maximum: 20 }, '25', null, 25],
  ['a long counter', { value: '-12' }, '٣', '3', '3'],
  ['half a counter', { value: '-12' }, '3.5', null, null],
  ['a switch', { widget: 'boolean', value: false }, true, true, true],
  ['a text for a switch', { widget: 'boolean', value: false }, 'true', null, null],
  ['an option', select, 1, 1, 1],
  ['its text', select, '1', null, null],
  ['a zero', {}, '0', 0, 0],
  ['what was not chosen', {}, null, null, null],
  ['a word', state, 'Stopped', null, 'Stopped'],
  ['a word of digits', { ...state, value: '0' }, 'E7', null, 'E7'],
  ['a number beside named ones', named, '7', 7, 7],
  ['a named number', named, 1, 1, 1],
  ['a switch that reports numbers', { widget: 'boolean', value: 1 }, false, false, false],
])('reads %s', (_, fields, draft, written, compared) => {
  const [point] = pointsOf(fields);
  if (!point) throw new Error('The datapoint cannot be read');
  const command = commandFor(point, draft);
  const value = command?.action === 'write' ? command.value : null;
  expect([value, targetFor(point, draft)]).toEqual([written, compared]);
});

it('sends a trigger without a value', () => {
  const [point] = pointsOf({ widget: 'button', value: null });
  expect(point && commandFor(point, '')).toEqual({
    action: 'trigger',
    datapoint_id: datapointID(0),
  });
});

it.each([
  [select, 1],
  [{ widget: 'boolean', value: null }, 2],
  [{ value: null }, 6],
  [{ widget: 'text', value: 'ready' }, 2],
])('compares %j in %i ways', (fields, count) => {
  expect(operatorsFor(pointsOf(fields)[0] ?? null)).toHaveLength(count);
});
