import { expect, it } from 'vitest';
import { checkMember, isAccessList, isMemberList } from './memberRecords';

const member = { pk: 7, user: { pk: 2 }, is_admin: false, permission: { edit: true } };
const access = { pk: 1, zone: { pk: 4, name: 'Kitchen' }, level: 2 };

it.each([
  [{ owner: { pk: 1 }, members: [member] }, true],
  [{ owner: { pk: 0 }, members: [] }, true],
  [{ owner: { pk: null }, members: [] }, false],
  [{ owner: { pk: 1 }, members: [{ ...member, is_admin: undefined }] }, false],
  [{ owner: { pk: 1 }, members: [{ ...member, user: {} }] }, false],
  [[], false],
])('a list of members %j: %s', (data, isOne) => {
  expect(isMemberList(data)).toBe(isOne);
});

it.each([
  [[], true],
  [[access, { ...access, pk: 2 }], true],
  [[access, { ...access, pk: '1' }], false],
  [[{ ...access, level: '2' }], false],
  [[{ ...access, level: 5 }], false],
  [[{ ...access, zone: { pk: 4 } }], false],
])('the rooms of a member %j: %s', (data, isOne) => {
  expect(isAccessList(data)).toBe(isOne);
});

it('takes no other person for a member whose role is read again', () => {
  const isTheMember = checkMember(7);
  expect(isTheMember({ ...member, pk: 8 })).toBe(false);
  expect(isTheMember(member)).toBe(true);
  expect(isTheMember({ ...member, is_admin: true })).toBe(true);
  expect(isTheMember({ ...member, user: { pk: 3 } })).toBe(false);
});
