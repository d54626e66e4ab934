import { afterEach, beforeEach, expect, it } from 'vitest';
import type { PlainRecord, Registration } from '../../core/model/types';
import { datapointID, gatewayChannels } from '../../devices/special/gateway/fakeGateway';
import { i18n } from '../../i18n/i18n';
import { gatewayActionDescription, gatewayConditionText } from './gatewayTexts';
import { sceneChannelsOf } from './sceneTargets';

beforeEach(() => {
  i18n.locale = 'en';
});
afterEach(() => {
  i18n.locale = 'fa';
});

function targetWith(fields: PlainRecord, is_online = true) {
  const registration: Registration = {
    pk: 30,
    name: 'Plant',
    device: {
      pk: 130,
      device_id: 'g',
      ui_type: 30,
      is_online,
      channels: gatewayChannels([fields]),
    },
  };
  const [channel] = sceneChannelsOf(registration);
  if (!channel) throw new Error('No channel');
  return { registration, channel };
}
const id = datapointID(0);
const write = { action: 'write', datapoint_id: id, value: 21 };
const plain = (text: string) => text.replaceAll('\u200e', '');

it.each<[string, PlainRecord, PlainRecord, string, boolean]>([
  ['a value', write, { group: 'Heating' }, 'Heating · Valve · 21 %', false],
  ['a trigger', { action: 'trigger', datapoint_id: id }, { widget: 'button' }, 'Trigger', false],
  ['another datapoint in its place', write, { datapoint_id: datapointID(5) }, 'reused', true],
  ['one that is no longer written', write, { writable: false }, 'no longer writable', true],
  ['one that is offline', write, { online: false }, 'currently offline', true],
  ['a broken action', { ...write, extra: 1 }, {}, 'unavailable', true],
])('tells of %s', (_, data, fields, text, hasWarning) => {
  const action = { id: '1', channelPk: 1000, value: 1, data };
  const description = gatewayActionDescription(action, targetWith(fields));
  expect(plain(description.text)).toContain(text);
  expect(description.hasWarning).toBe(hasWarning);
});

it('says of a condition when it cannot be told', () => {
  const condition = { key: 'value', op: '>=', val: 0, datapoint_id: id, revision: 1 };
  expect(plain(gatewayConditionText(condition, targetWith({})))).toBe('Valve >= 0');
  expect(plain(gatewayConditionText(condition, targetWith({}, false)))).toBe(
    'Valve >= 0 · Unknown',
  );
});
