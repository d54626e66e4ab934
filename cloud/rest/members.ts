import { allowed, belongsTo, requireHome } from '../access.ts';
import type { Call, Route } from '../api.ts';
import { flag, text, whole } from '../fields.ts';
import type { Level, Member } from '../records.ts';
import { invalid } from '../replies.ts';
import { removeMember } from '../removal.ts';
import { memberView, personView } from '../views.ts';
import { addMember } from '../world.ts';

function requireMember({ cloud, user, pk }: Call, right: 'edit' | 'owner'): Member {
  const member = cloud.world.members.get(pk);
  allowed(member?.home, user, right, 'This member is no longer here.');
  return member!;
}

const LEVELS: readonly Level[] = [1, 2, 3, 4];

export const MEMBER_ROUTES: readonly Route[] = [
  {
    method: 'GET',
    path: 'member/list/#',
    answer({ cloud, user, pk, origin }) {
      const home = requireHome(cloud, user, pk, 'edit');
      return {
        owner: {
          pk: home.ownerPk,
          is_me: home.owner === user,
          user: personView(home.owner, origin),
        },
        members: home.members.map((member) => memberView(member, user, origin)),
      };
    },
  },
  {
    method: 'GET',
    path: 'member/#',
    answer: (call) => memberView(requireMember(call, 'edit'), call.user, call.origin),
  },
  {
    method: 'POST',
    path: 'member/#',
    answer({ cloud, user, pk, fields, origin }) {
      const home = requireHome(cloud, user, pk, 'owner');
      const code = text(fields, 'user_id', 1);
      const invited = [...cloud.world.users.values()].find((person) => person.code === code);
      if (!invited) throw invalid('This code belongs to no one.');
      if (belongsTo(invited, home)) throw invalid('This person is already in the home.');
      return memberView(addMember(cloud.world, home, invited), user, origin);
    },
  },
  {
    method: 'PUT',
    path: 'member/#',
    answer(call) {
      const member = requireMember(call, 'owner');
      member.isAdmin = flag(call.fields, 'is_admin');
      return memberView(member, call.user, call.origin);
    },
  },
  {
    method: 'DELETE',
    path: 'member/#',
    answer: (call) => removeMember(call.cloud.world, requireMember(call, 'owner')),
  },
  {
    method: 'GET',
    path: 'access/list/#',
    answer: (call) =>
      requireMember(call, 'owner').access.map(({ pk, zone, level }) => ({
        pk,
        zone: { pk: zone.pk, name: zone.name },
        level,
      })),
  },
  {
    method: 'PUT',
    path: 'access/#',
    answer({ cloud, user, pk, fields }) {
      const entry = cloud.world.access.get(pk);
      allowed(entry?.zone.home, user, 'owner');
      const level = LEVELS[whole(fields, 'level', 1, 4) - 1]!;
      entry!.level = level;
      return { pk, level };
    },
  },
];
