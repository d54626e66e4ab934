import { expect, it } from 'vitest';
import { supportSections } from './supportContacts';

const shown = (company: object) =>
  supportSections(company).map(({ title, rows }) => [title, ...rows.map((row) => row.address)]);

it('opens what the service names, and web pages alone as web pages', () => {
  expect(
    shown({
      email: 'help@example.com',
      phone_number: '+15550100',
      website: 'HTTPS://example.com',
      instagram: 'intent://steal#Intent;end',
      aparat: 'javascript:alert(1)',
      address_neshan: 'http://example.com/map',
      address: 'Main Street 1',
      telephone_number: '',
    }),
  ).toEqual([
    ['account.supportSectionContact', 'mailto:help@example.com', 'tel:+15550100'],
    ['account.supportSectionWeb', 'HTTPS://example.com', undefined, undefined],
    ['account.supportSectionLocation', 'http://example.com/map', undefined],
  ]);
  expect(shown({})).toEqual([]);
});
