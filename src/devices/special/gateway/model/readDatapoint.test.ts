import { expect, it } from 'vitest';
import type { PlainRecord } from '../../../../core/model/types';
import { datapoint, datapointID } from '../fakeGateway';
import { modbusGatewayThresholdColor } from './appearance';
import { isPoint, type ModbusDatapoint } from './datapoint';
import { normalizeDatapoint } from './readDatapoint';

function read(fields: PlainRecord, channel: PlainRecord = {}): ModbusDatapoint {
  const record = normalizeDatapoint({
    index: 0,
    pk: 7,
    version: 3,
    data: datapoint(fields),
    ...channel,
  });
  if (!record || !isPoint(record)) throw new Error('No datapoint');
  return record;
}

it('reads a datapoint and everything that describes it', () => {
  expect(
    read(
      {
        semantic: 'level',
        unit: 'm',
        minimum: 0,
        maximum: 100,
        step: 0.5,
        options: [{ value: 1, label: 'One', icon: '', color: 'red' }],
        sampled_at: 1_700_000_000,
        write: { request_id: datapointID(9), status: 'failed', error: 'Busy' },
      },
      { index: ' 7 ', version: '12' },
    ),
  ).toMatchObject({
    index: 7,
    channelPk: 7,
    version: 12,
    presentationValid: true,
    commandable: true,
    semantic: 'level',
    minimum: 0,
    maximum: 100,
    step: 0.5,
    options: [{ value: 1, label: 'One', icon: '', color: '' }],
    sampledAt: 1_700_000_000,
    write: { status: 'failed', error: 'Busy' },
  });
});

const option = { value: 1, label: '', icon: '', color: '' };
const without = (key: string) => {
  const { [key]: _, ...rest } = datapoint();
  return { ...Object.fromEntries([[key, undefined]]), ...rest };
};

it.each<[string, PlainRecord]>([
  ['an id that is no UUID', { datapoint_id: 'valve' }],
  ['no configuration', { configured: false }],
  ['a revision in digits', { revision: '1' }],
  ['no title', { title: '' }],
  ['13 decimals', { decimals: 13 }],
  ['bounds in the wrong order', { minimum: 5, maximum: 4 }],
  ['a step of 0', { step: 0 }],
  ['65 options', { options: Array.from({ length: 65 }, () => option) }],
  ['one broken option', { options: [option, { ...option, value: null }] }],
  ['no options', without('options')],
  ['no thresholds', without('thresholds')],
  ['no value', without('value')],
  ['a quality of 4', { quality: 4 }],
  [
    'a history that is shown and not kept',
    { display: { control: 'auto', show_history: true, show_description: true } },
  ],
])('shows a datapoint with %s, and lets nobody command it', (_, fields) => {
  expect(read(fields)).toMatchObject({
    presentationValid: false,
    writable: false,
    commandable: false,
  });
});

it('is content with names that it does not know, and draws no colour that it cannot read', () => {
  const newer = { semantic: 'torque', widget: 'knob', color: 'red' };
  expect(read(newer)).toMatchObject({
    presentationValid: true,
    semantic: 'generic',
    widget: 'indicator',
    color: '',
    commandable: false,
  });
  expect(read({ title: '', key: '' })).toMatchObject({ title: '#1' });
});

it('keeps a bound beyond 2^53 exact, as it arrives in digits', () => {
  const { maximum, presentationValid } = read({ minimum: 0, maximum: '18446744073709551615' });
  expect([maximum, presentationValid]).toEqual([18446744073709551615n, true]);
  expect(read({ maximum: '10' }).presentationValid).toBe(false);
});

it.each<[string, PlainRecord]>([
  ['a negative version', { version: -1 }],
  ['a fraction', { version: 1.5 }],
  ['an exponent', { version: '1e3' }],
  ['more than 32 bits', { version: 2 ** 32 }],
  ['an index beyond the last channel', { index: 256 }],
])('refuses a channel with %s', (_, channel) => {
  expect(normalizeDatapoint({ index: 0, data: datapoint(), ...channel })).toBeNull();
});

it.each([
  [12, '#FFBF00'],
  [7, '#FFBF00'],
  [3, '#2563EB'],
  ['12', '#2563EB'],
])('colours %j by the last threshold in the list that it reached', (value, color) => {
  const thresholds = [
    { value: 10, color: '#FF0000' },
    { value: 5, color: '#FFBF00' },
    { value: 0, color: 'green' },
    'none',
  ];
  expect(modbusGatewayThresholdColor({ color: '#2563EB', thresholds }, value, '#000000')).toBe(
    color,
  );
});
