import { expect, it, vi } from 'vitest';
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

it.each([
  ['5.7.10', '5.8.0'],
  ['5.10.0', '6.0.0'],
  ['5.9.10', '6.0.0'],
  ['5.7.6.1', '5.7.7'],
  ['next', /\d\.\d\.\d/],
])(
  'builds no version %s, which the service cannot count, and names the next one: %s',
  (APP_VERSION, next) => {
    expect(() => readBuildSettings({ APP_VERSION })).toThrow(next);
  },
);

it('gives Android a higher code for each later version, however it is written', async () => {
  const codes: number[] = [];
  for (const version of ['5.7.7', '5.78', '5.8', '5.8.1', '5.9.0', '6']) {
    vi.stubEnv('APP_VERSION', version);
    vi.resetModules();
    const { default: config } = await import('../../app.config.ts');
    codes.push(config.android?.versionCode ?? 0);
  }
  vi.unstubAllEnvs();
  // 5.7.6 was given out with 50706.
  expect(codes).toEqual([57_700, 57_800, 58_000, 58_100, 59_000, 60_000]);
});
