import * as v from 'valibot';
import { type AccessLevel, isAccessLevel } from '../../../core/model/access';
import { sameID } from '../../../core/model/records';
import type { ResourceId } from '../../../core/model/types';
import { i18n, type PlainTextKey } from '../../../i18n/i18n';

/** An id of any form. A record without one cannot be used. */
const pk = v.custom<ResourceId>((value) => value !== null && value !== undefined);
/** A field that may be missing or malformed: one odd record must not cost the whole list. */
const ifGiven = <Value>(schema: v.GenericSchema<Value>) =>
  v.fallback(v.optional(schema), undefined);

const person = {
  first_name: ifGiven(v.string()),
  last_name: ifGiven(v.string()),
  profile_pic: ifGiven(v.string()),
};
const member = v.object({
  pk,
  user: v.object({ pk, ...person }),
  is_admin: v.boolean(),
  permission: ifGiven(v.object({ edit: ifGiven(v.boolean()) })),
});
/** The owner of a home. Their names stand on the record or under `user`. */
const owner = v.object({
  pk,
  ...person,
  is_me: ifGiven(v.boolean()),
  user: ifGiven(v.object(person)),
});
const memberList = v.object({ owner, members: v.array(member) });

/** What a member may do in one room. */
const zoneAccess = v.object({
  pk,
  zone: v.object({ pk, name: v.string() }),
  level: v.custom<AccessLevel>(isAccessLevel),
});
const accessList = v.pipe(
  v.array(zoneAccess),
  v.check((list) => new Set(list.map((access) => String(access.pk))).size === list.length),
);

type Person = Partial<Member['user']>;
export type Member = v.InferInput<typeof member>;
export type Owner = v.InferInput<typeof owner>;
export type ZoneAccess = v.InferInput<typeof zoneAccess>;

export const isMemberList = (data: unknown) => v.is(memberList, data);
export const isAccessList = (data: unknown) => v.is(accessList, data);

/** For the readings of one membership: a later one must show the same person. */
export function checkMember(memberPK: ResourceId) {
  let userPK: ResourceId | null = null;
  return (data: unknown): data is Member => {
    if (!v.is(member, data) || !sameID(data.pk, memberPK)) return false;
    if (typeof data.permission?.edit !== 'boolean') return false;
    userPK ??= data.user.pk;
    return sameID(userPK, data.user.pk);
  };
}

export const nameOf = ({ first_name, last_name }: Person): string =>
  [first_name, last_name].filter(Boolean).join(' ');

export function roleOf(record: Owner | Member): string {
  const isAdmin = 'is_admin' in record ? record.is_admin : null;
  const role: PlainTextKey =
    isAdmin === null ? 'home.familyOwner' : isAdmin ? 'home.familyAdmin' : 'home.familyMember';
  return i18n.t(role);
}
