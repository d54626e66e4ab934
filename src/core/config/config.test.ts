import { expect, it, vi } from 'vitest';
import { isBackendVersionNewer, toBackendAppVersion } from './appVersion';
import { applyCompanyDetail, brandKey, runtimeConfig } from './runtimeConfig';

vi.mock('../../platform/buildSettings');

it.each([
  ['5.6.0', 5.6],
  ['5.6.9', 5.69],
  ['5.6.10', 5.7],
  ['5.7.0', 5.7],
  ['5.7.6', 5.76],
  [' 5.7.6 ', 5.76],
  ['5.7.7', 5.77],
  ['5.8.0', 5.8],
  ['10.0.1', 10.01],
  [5.76, 5.76],
  ['5.76', 5.76],
  ['6', 6],
])('the service knows version %j as %d', (version, number) => {
  expect(toBackendAppVersion(version)).toBe(number);
});

it.each([
  '5.7.10',
  '5.10.0',
  '5.7.7.1',
  '0.0.0',
  '5.',
  'next',
  '',
  0,
  -1,
  Infinity,
  null,
  undefined,
  [5],
])('refuses version %j', (version) => {
  expect(() => toBackendAppVersion(version)).toThrow('UNSUPPORTED_BACKEND_APP_VERSION');
});

it.each([
  ['5.8', '5.7.6', true],
  [5.76, '5.7.6', false],
  [5.7, '5.6.10', false],
])('is %j newer than %j: %s', (version, than, newer) => {
  expect(isBackendVersionNewer(version, than)).toBe(newer);
});

it('knows the brand as the service told of it last, and names it without its key', () => {
  const detail = {
    brand_en: 'Orivan',
    logo_square: 'a',
    logo_complete: 'b',
    welcome_poster: 'c',
    primary_color: '#123456',
  };
  expect(brandKey()).toBe('ORIVAN');
  applyCompanyDetail({ ...detail, email: 'hello@site.test', app_name: ' ' });
  expect(brandKey()).toBe('ORIVAN');
  const unreadable = JSON.parse('{ "email": { "en": "hello" }, "website": null }');
  const latest = { ...detail, brand_en: 'New', app_name: 'NEW' };
  applyCompanyDetail({ ...latest, ...unreadable });
  expect(brandKey()).toBe('NEW');
  expect(runtimeConfig.getSnapshot()).toEqual(latest);
});
