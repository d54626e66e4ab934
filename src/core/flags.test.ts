import { expect, it } from 'vitest';
import { isFeatureFlagEnabled, isMockRegistrationPk } from './flags';

it('reads switches and demo pks', () => {
  expect([true, 1, ' TRUE ', '1'].every(isFeatureFlagEnabled)).toBe(true);
  expect([false, 2, '01', '', 'yes', undefined].some(isFeatureFlagEnabled)).toBe(false);
  expect([-3, '-3'].every(isMockRegistrationPk)).toBe(true);
  expect([0, 3, -1.5, null, 'x', '', undefined].some(isMockRegistrationPk)).toBe(false);
});
