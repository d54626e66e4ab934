import { expect, it, vi } from 'vitest';
import { buildProfileUpdateFormData, profileClearsConfirmed, valuesOf } from './profileUpdate';

vi.mock('../../../platform/filePart', () => ({ appendFile: vi.fn() }));

const profile = { first_name: 'Sara', last_name: 'Ahmadi', city: 'Yazd', birth_date: '1990-05-01' };
const values = valuesOf(profile);

it.each([
  ['nothing cleared', values, profile, {}, true],
  ['cleared and empty', { ...values, city: '' }, profile, { city: null }, true],
  ['cleared, still there', { ...values, city: ' ' }, profile, { city: 'Yazd' }, false],
  ['cleared, not answered', { ...values, birthDate: '' }, profile, { city: '' }, false],
  ['cleared without a reply', { ...values, birthDate: null }, profile, null, false],
  ['never set', { ...values, city: '' }, { ...profile, city: '  ' }, null, true],
])('%s', (_, form, loaded, reply, expected) => {
  expect(profileClearsConfirmed(form, loaded, reply)).toBe(expected);
});

it('sends cleared fields empty, and the picture only when it is new', async () => {
  const form = await buildProfileUpdateFormData({
    ...values,
    city: null,
    profilePic: '/media/sara.png',
  });
  expect([...form.entries()]).toEqual([
    ['first_name', 'Sara'],
    ['last_name', 'Ahmadi'],
    ['city', ''],
    ['birth_date', '1990-05-01'],
  ]);
});
