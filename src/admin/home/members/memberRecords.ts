import { type AccessLevel, isAccessLevel } from '../../../core/model/access';
import { isPlainRecord, sameID } from '../../../core/model/records';
import type { ResourceId } from '../../../core/model/types';
import { i18n, type PlainTextKey } from '../../../i18n/i18n';

export interface Person {
  pk?: ResourceId;
  first_name?: string;
  last_name?: string;
  profile_pic?: string | null;
}

export interface Member {
  pk: ResourceId;
  user: Person & { pk: ResourceId };
  is_admin: boolean;
  permission?: { edit?: boolean };
}

/** The owner of a home. Their names stand on the record or under `user`. */
export interface Owner extends Person {
  pk: ResourceId;
  is_me?: boolean;
  user?: Person;
}

export interface MemberList {
  owner: Owner;
  members: Member[];
}

/** What a member may do in one room. */
export interface ZoneAccess {
  pk: ResourceId;
  zone: { pk: ResourceId; name: string };
  level: AccessLevel;
}

const hasPk = (record: unknown): record is { pk: ResourceId } =>
  isPlainRecord(record) && record['pk'] !== null && record['pk'] !== undefined;

const isMember = (data: unknown): data is Member =>
  hasPk(data) &&
  'user' in data &&
  hasPk(data.user) &&
  'is_admin' in data &&
  typeof data.is_admin === 'boolean';

export const isMemberList = (data: unknown): data is MemberList =>
  isPlainRecord(data) &&
  hasPk(data['owner']) &&
  Array.isArray(data['members']) &&
  data['members'].every(isMember);

/** For the readings of one membership: a later one must show the same person. */
export function checkMember(memberPK: ResourceId) {
  let person: ResourceId | null = null;
  return (data: unknown): data is Member => {
    if (!isMember(data) || !sameID(data.pk, memberPK)) return false;
    if (typeof data.permission?.edit !== 'boolean') return false;
    person ??= data.user.pk;
    return sameID(person, data.user.pk);
  };
}

export function isAccessList(data: unknown): data is ZoneAccess[] {
  if (!Array.isArray(data)) return false;
  const isEach = data.every(
    (access: unknown) =>
      hasPk(access) &&
      'zone' in access &&
      hasPk(access.zone) &&
      'name' in access.zone &&
      typeof access.zone.name === 'string' &&
      'level' in access &&
      isAccessLevel(access.level),
  );
  return isEach && new Set(data.map(({ pk }) => String(pk))).size === data.length;
}

export const nameOf = ({ first_name, last_name }: Person): string =>
  [first_name, last_name].filter(Boolean).join(' ');

export function roleOf(record: Owner | Member): string {
  const isAdmin = 'is_admin' in record ? record.is_admin : null;
  const role: PlainTextKey =
    isAdmin === null ? 'home.familyOwner' : isAdmin ? 'home.familyAdmin' : 'home.familyMember';
  return i18n.t(role);
}
