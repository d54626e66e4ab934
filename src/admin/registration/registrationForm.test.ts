import { expect, it } from 'vitest';
import type { Registration } from '../../core/model/types';
import { i18n } from '../../i18n/i18n';
import {
  buildInitialRegistrationValues,
  buildRegistrationUpdatePayload,
  type RegistrationValues,
} from './registrationForm';

const ALL = { edit: true, edit_channels: true, edit_zone: true };
const registration: Registration = {
  pk: 1,
  name: ' Lamp ',
  zone: { pk: 3, name: 'Hall' },
  permission: ALL,
  device: {
    pk: 2,
    device_id: 'a',
    channels: { 1: { index: 1, name: ' Desk ', data: {} }, 0: { index: 0, data: {} } },
  },
};
const initial = buildInitialRegistrationValues(registration);
const edited = { name: ' Hall ', zone: { pk: 7, name: 'Study' }, channel_1: 'Window' };

it('offers every channel under the name that people see', () => {
  i18n.locale = 'fa';
  const { channel_0, channel_1 } = buildInitialRegistrationValues(registration);
  expect([channel_0, channel_1]).toEqual(['کانال ۱', 'Desk']);
});

it('names no datapoint of a gateway: that name would show nowhere', () => {
  const gateway = { ...registration, device: { ...registration.device, ui_type: 30 } };
  expect(buildInitialRegistrationValues(gateway)).toEqual({
    name: ' Lamp ',
    zone: { pk: 3, name: 'Hall' },
  });
});

it.each<[string, object, Partial<RegistrationValues>, object | null]>([
  ['nothing touched', ALL, {}, { name: 'Lamp', zone_pk: 3 }],
  ['all', ALL, edited, { name: 'Hall', zone_pk: 7, channels: [{ index: 1, name: 'Window' }] }],
  ['only the room', { edit_zone: true }, edited, { name: 'Lamp', zone_pk: 7 }],
  ['no right', { update: true }, edited, null],
])('sends what was changed and may be: %s', (_, permission, values, expected) => {
  expect(
    buildRegistrationUpdatePayload({ ...registration, permission }, initial, {
      ...initial,
      ...values,
    }),
  ).toEqual(expected);
});

it('leaves alone what someone else changed while the form was open', () => {
  const { device } = registration;
  const channels = [{ index: 1, name: 'Sofa', data: {} }];
  const now = {
    ...registration,
    name: 'Big lamp',
    zone: { pk: 4 },
    device: { ...device, channels },
  };
  expect(buildRegistrationUpdatePayload(now, initial, initial)).toEqual({
    name: 'Big lamp',
    zone_pk: 4,
  });
});
