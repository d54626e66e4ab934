import { expect, it } from 'vitest';
import { toBackendAppVersion } from '../../src/core/config/appVersion.ts';
import { readBuildSettings } from './buildSettings.ts';

it('builds the phone edition for the host that serves it, unless told otherwise', () => {
  expect(readBuildSettings({})).toMatchObject({ brand: 'ORIVAN', panel: false, server: '' });
});

it('takes a server with or without a slash at the end, and its website from there', () => {
  const settings = readBuildSettings({
    SERVER_URL: 'https://cloud.example/',
    PANEL: '1',
    PANEL_PIN: '135791',
  });
  expect(settings).toMatchObject({
    panel: true,
    server: 'https://cloud.example',
    website: 'https://cloud.example',
  });
});

it('builds no wall panel without a PIN of six digits, and no phone with one', () => {
  for (const PANEL_PIN of [undefined, '', '12345', '1234567', 'secret']) {
    expect(() => readBuildSettings({ PANEL: '1', PANEL_PIN })).toThrow('PANEL_PIN=<six digits>');
  }
  expect(readBuildSettings({ PANEL: '1', PANEL_PIN: '012345' }).panelPIN).toBe('012345');
  expect(readBuildSettings({ PANEL_PIN: '012345' })).not.toHaveProperty('panelPIN');
});

it('has a version that the service understands', () => {
  expect(toBackendAppVersion(readBuildSettings({}).version)).toBeGreaterThan(5);
});
