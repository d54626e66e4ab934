import { expect, it } from 'vitest';
import type { PlainRecord } from '../../../../core/model/types';
import { datapointID, gatewayChannels } from '../fakeGateway';
import {
  buildModbusGatewayIntent,
  buildModbusGatewaySceneAction,
  matchModbusGatewayFeedback,
  normalizeModbusGatewayWriteValue,
} from './command';
import { canControlModbusGatewayPoint, resolveModbusGatewayControl } from './control';
import type { ModbusDatapoint } from './datapoint';
import { parseGatewayDraft, stepDraft, valueToEdit } from './draft';
import { parseModbusGatewayChannels } from './gatewayModel';
import { resolveModbusGatewayHistoryChart, shouldShowModbusGatewayHistoryPreview } from './history';
import {
  isModbusGatewayConditionKnown,
  isModbusGatewaySceneAction,
  isModbusGatewaySceneCondition,
} from './sceneData';

function point(fields: PlainRecord = {}): ModbusDatapoint {
  const [read] = parseModbusGatewayChannels(gatewayChannels([fields])).points;
  if (!read) throw new Error('No datapoint');
  return read;
}

const shown = (control: string) => ({
  display: { control, show_history: false, show_description: true },
});
const option = { value: 1, label: 'One', icon: '', color: '' };
const range = { minimum: 0, maximum: 1000, step: 1 };
const LONG = '12345678901234567890';

it.each<[string, PlainRecord]>([
  ['toggle', { widget: 'boolean', value: true, ...shown('slider') }],
  ['buttons', { widget: 'boolean', value: true, ...shown('buttons') }],
  ['action', { widget: 'pulse', value: null }],
  ['action', { widget: 'pulse', ...shown('buttons') }],
  ['slider', range],
  ['stepper', { ...range, step: 0.5 }],
  ['stepper', { ...range, value: null }],
  ['stepper', { ...range, ...shown('stepper') }],
  ['stepper', { ...range, value: LONG, ...shown('slider') }],
  ['dropdown', { widget: 'select', options: [option], value: 1 }],
  ['readonly', { widget: 'select' }],
  ['text', { widget: 'text', value: '' }],
  ['readonly', { widget: 'indicator' }],
  ['readonly', { writable: false }],
  ['readonly', shown('readonly')],
])('gives %s to %j', (control, fields) => {
  expect(resolveModbusGatewayControl(point(fields))).toBe(control);
});

it('commands only what is online, known and free', () => {
  const can = (fields: PlainRecord, situation = {}) =>
    canControlModbusGatewayPoint(point(fields), situation);
  expect(can({})).toBe(true);
  expect(can({ widget: 'button', value: null })).toBe(true);
  expect([
    can({ quality: 2 }),
    can({ online: false }),
    can({ value: null }),
    can({ widget: 'boolean', value: 1 }),
    can({ widget: 'indicator' }),
    can({}, { deviceOnline: false }),
    can({}, { locked: true }),
    can({}, { pending: true }),
  ]).not.toContain(true);
});

const persianLetters = (count: number) => 'ب'.repeat(count);

it.each<[PlainRecord, unknown, string | null]>([
  [{ writable: false }, 1, 'read_only'],
  [{ widget: 'boolean' }, 1, 'invalid_boolean'],
  [{ widget: 'boolean' }, false, null],
  [{ widget: 'select', options: [option] }, '1', 'invalid_option'],
  [{ widget: 'select', options: [option] }, 1, null],
  [{ widget: 'text', value: '' }, persianLetters(16), null],
  [{ widget: 'text', value: '' }, persianLetters(17), 'invalid_text'],
  [{ widget: 'pulse' }, 1, 'unsupported_widget'],
  [range, 0.5, null],
  [range, -1, 'below_minimum'],
  [range, 1001, 'above_maximum'],
  [range, '11', 'invalid_number'],
  [range, NaN, 'invalid_number'],
  [{ value: LONG }, 11, 'invalid_integer_string'],
  [{ value: LONG }, '-7', null],
  // One more than the largest number of 64 bits; as floats they are equal.
  [{ value: LONG, maximum: '18446744073709551615' }, '18446744073709551616', 'above_maximum'],
  [{ value: LONG, maximum: '18446744073709551615' }, '18446744073709551615', null],
  [{ value: LONG, minimum: 9007199254740992 }, '9007199254740991', 'below_minimum'],
  [{ value: LONG, minimum: 0.5 }, '0', 'below_minimum'],
  // A small counter may be set to a large one.
  [{ value: 10 }, '9007199254740993', null],
  [{ value: 10, maximum: 9007199254740992 }, '9007199254740993', 'above_maximum'],
])('for %j the value %j is refused as %s', (fields, value, refusal) => {
  const check = () => normalizeModbusGatewayWriteValue(point(fields), value);
  if (refusal) expect(check).toThrow(refusal);
  else expect(check()).toBe(value);
});

it('names the datapoint and the request in a command, and the value only where there is one', () => {
  const requestId = datapointID(50);
  const [datapoint_id, request_id] = [datapointID(0), requestId];
  expect(buildModbusGatewayIntent(point(), 12, requestId)).toEqual({
    index: 0,
    data: { action: 'write', datapoint_id, value: 12, request_id },
  });
  const trigger = buildModbusGatewaySceneAction(point({ widget: 'command' }), 12);
  expect(trigger).toEqual({ action: 'trigger', datapoint_id });
  expect(() => buildModbusGatewayIntent(point(), 12, 'one')).toThrow('invalid_request_id');
  expect(() => buildModbusGatewaySceneAction(null)).toThrow('invalid_target');
  expect(() => buildModbusGatewaySceneAction(point(shown('readonly')), 1)).toThrow('read_only');
});

it('hears only the answer to the very command', () => {
  const [datapointId, requestId] = [datapointID(0), datapointID(50)];
  const answered = point({ write: { request_id: requestId, status: 'failed', error: 'Busy' } });
  const sent = { index: 0, datapointId, requestId };
  expect(matchModbusGatewayFeedback(sent, answered)).toEqual({ status: 'failed', error: 'Busy' });
  for (const foreign of [{ index: 1 }, { datapointId: requestId }, { requestId: datapointId }]) {
    expect(matchModbusGatewayFeedback({ ...sent, ...foreign }, answered)).toBeNull();
  }
});

it.each<[PlainRecord, string, string | number | null]>([
  [{}, ' ۱۲٫۵ ', 12.5],
  [{}, '−٣', -3],
  [{}, '5.', 5],
  [{}, '.5', 0.5],
  [{}, '+1e2', 100],
  [{}, '1e999', null],
  [{}, '1,000', null],
  [{}, '1 0', null],
  [{}, '', null],
  [{}, '9007199254740993', '9007199254740993'],
  [{ value: LONG }, ' ۱۲۳ ', '123'],
  [{ value: LONG }, '+1', null],
  [{ value: LONG }, '1.5', null],
  [{ widget: 'text', value: '' }, ' ۱ ', ' ۱ '],
])('with %j reads the draft %j as %j', (fields, draft, value) => {
  expect(parseGatewayDraft(point(fields), draft)).toBe(value);
});

it.each([
  [{ step: 0.25, decimals: 1 }, 1.5, 1, 1.75],
  [{ step: 0.1 }, 0.2, 1, 0.3],
  [{ step: 5, decimals: 2 }, 0.25, -1, -4.75],
  [{}, 10, 1, 11],
  [{ maximum: 10.5 }, 10, 1, null],
  [{ minimum: 0, step: 5 }, 3, -1, null],
] as const)('with %j steps from %d by %d to %j', (fields, from, direction, next) => {
  expect(stepDraft(point(fields), from, direction)).toBe(next);
});

const id = datapointID(0);
const condition = { key: 'value', op: '>', val: 5, datapoint_id: id, revision: 1 };

it.each<[unknown, boolean]>([
  [{ action: 'write', datapoint_id: id, value: 5 }, true],
  [{ action: 'trigger', datapoint_id: id }, true],
  [{ action: 'trigger', datapoint_id: id, value: 5 }, false],
  [{ action: 'write', datapoint_id: id }, false],
  [{ action: 'write', datapoint_id: id, value: null }, false],
  [{ action: 'write', datapoint_id: 'valve', value: 5 }, false],
  [{ action: 'write', datapoint_id: id, value: 5, request_id: id }, false],
])('finds %j fit for a scene: %s', (data, isFit) => {
  expect(isModbusGatewaySceneAction(data)).toBe(isFit);
});

it('tells a condition that it can judge from one that it cannot, and from none at all', () => {
  expect(isModbusGatewaySceneCondition(condition)).toBe(true);
  for (const broken of [{ revision: 0 }, { val: null }, { val: persianLetters(17) }, { op: '=' }]) {
    expect(isModbusGatewaySceneCondition({ ...condition, ...broken })).toBe(false);
  }
  expect(isModbusGatewayConditionKnown(point(), condition)).toBe(true);
  expect(isModbusGatewayConditionKnown(point(), condition, { deviceOnline: false })).toBe(false);
  for (const fields of [{ revision: 2 }, { quality: 2 }, { value: null }, { online: false }]) {
    expect(isModbusGatewayConditionKnown(point(fields), condition)).toBe(false);
  }
});

it('draws a history only where it is kept and somebody can draw it, in a chart that suits', () => {
  const history = { enabled: true, default_range: '24h', chart: 'bar' };
  const kept = point({
    history,
    display: { control: 'auto', show_history: true, show_description: true },
  });
  expect(shouldShowModbusGatewayHistoryPreview(kept, true)).toBe(true);
  expect(shouldShowModbusGatewayHistoryPreview(kept, false)).toBe(false);
  expect(resolveModbusGatewayHistoryChart(kept)).toBe('bar');
  expect(resolveModbusGatewayHistoryChart(kept, ['line', 'step'])).toBe('line');
  const alarm = point({ history, semantic: 'alarm' });
  expect(resolveModbusGatewayHistoryChart(alarm, ['line', 'step'])).toBe('step');
  expect(resolveModbusGatewayHistoryChart(alarm, [])).toBeNull();
});

it.each([
  [{ value: 21.299999237060547, decimals: 1 }, 21.3],
  [{ value: 2.25, decimals: 1, step: 0.25 }, 2.25],
  [{ value: '12345678901234567890' }, '12345678901234567890'],
])('begins to edit %j at %s', (fields, value) => {
  expect(valueToEdit(point(fields))).toBe(value);
});
