import { expect, it } from 'vitest';
import { firmwareInstallConfirmed, validFirmwareResponse } from './release';

it.each<[number | string, string, boolean, string]>([
  ['1.5', '1.5', true, 'the wanted release'],
  ['1.10', '1.9', false, 'versions are decimal numbers'],
  [2, '2.0', true, 'numbers and texts compare'],
  ['1.2.3', '1.0', false, 'no version'],
  [' 1.5', '1.0', false, 'no version'],
])('installed %s against target %s: %s (%s)', (installed, target, expected) => {
  expect(firmwareInstallConfirmed({ version: installed }, { version: target })).toBe(expected);
});

it('wants more than the same version of another release', () => {
  const target = { pk: 2, version: '1.5' };
  expect(firmwareInstallConfirmed({ pk: 1, version: '1.5' }, target)).toBe(false);
  expect(firmwareInstallConfirmed({ pk: 1, version: '1.6' }, target)).toBe(true);
  expect(firmwareInstallConfirmed({ pk: '2', version: '1.5' }, target)).toBe(true);
  expect(validFirmwareResponse({ current: target })).toBe(false);
});
