import { allowed, belongsTo, mayEdit, memberOf, requireHome, requireZone } from '../access.ts';
import type { Call, Route } from '../api.ts';
import { text, whole } from '../fields.ts';
import type { Fields } from '../fields.ts';
import { invalid } from '../replies.ts';
import { dropPicture, keepPicture } from '../pictures.ts';
import { removeHome, removeMember, removeZone } from '../removal.ts';
import { homeSummary, homeView, zoneView } from '../views.ts';
import { addHome, addZone } from '../world.ts';

function nameOf(fields: Fields): string {
  return text(fields, 'name', 1, 100).trim();
}

/** Moves one entry from its old position to its new one, both counted from 0. */
export function reorder(items: unknown[], fields: Fields) {
  const last = items.length - 1;
  if (last < 0) throw invalid('There is nothing to order.');
  const [from, to] = [whole(fields, 'item', 0, last), whole(fields, 'index', 0, last)];
  items.splice(to, 0, ...items.splice(from, 1));
}

function zoneDetail({ cloud, user, pk }: Call) {
  const zone = requireZone(cloud, user, pk, 3);
  const view = zoneView(zone, user);
  return { ...view, permission: { ...view.permission, delete: mayEdit(user, zone.home) } };
}

export const HOME_ROUTES: readonly Route[] = [
  {
    method: 'GET',
    path: 'family/list',
    answer: ({ cloud, user, origin }) =>
      [...cloud.world.homes.values()]
        .filter((home) => belongsTo(user, home))
        .map((home) => homeSummary(home, origin)),
  },
  {
    method: 'GET',
    path: 'family/deep/#',
    answer: ({ cloud, user, pk, origin }) => homeView(requireHome(cloud, user, pk), user, origin),
  },
  {
    method: 'POST',
    path: 'family/0',
    form: true,
    answer({ cloud, user, fields, origin }) {
      const name = nameOf(fields);
      const picture = fields.family_pic === '' ? null : keepPicture(cloud, fields.family_pic, null);
      const home = addHome(cloud.world, user, name);
      home.picture = picture;
      return homeView(home, user, origin);
    },
  },
  {
    method: 'PUT',
    path: 'family/#',
    form: true,
    answer({ cloud, user, pk, fields, origin }) {
      const home = requireHome(cloud, user, pk, 'edit');
      const name = nameOf(fields);
      if ('family_pic' in fields)
        home.picture = keepPicture(cloud, fields.family_pic, home.picture);
      home.name = name;
      return homeView(home, user, origin);
    },
  },
  {
    method: 'DELETE',
    path: 'family/#',
    answer({ cloud, user, pk }) {
      const home = requireHome(cloud, user, pk);
      const member = memberOf(user, home);
      if (member) return removeMember(cloud.world, member);
      dropPicture(cloud, home.picture);
      return removeHome(cloud.world, home);
    },
  },
  {
    method: 'GET',
    path: 'zone/list/#',
    answer: ({ cloud, user, pk }) =>
      requireHome(cloud, user, pk).zones.map((zone) => zoneView(zone, user)),
  },
  {
    method: 'POST',
    path: 'zone/order/#',
    answer({ cloud, user, pk, fields }) {
      reorder(requireHome(cloud, user, pk, 'edit').zones, fields);
    },
  },
  { method: 'GET', path: 'zone/#', answer: zoneDetail },
  {
    method: 'POST',
    path: 'zone/#',
    form: true,
    answer(call) {
      const home = requireHome(call.cloud, call.user, call.pk, 'edit');
      const zone = addZone(call.cloud.world, home, nameOf(call.fields));
      return zoneDetail({ ...call, pk: zone.pk });
    },
  },
  {
    method: 'PUT',
    path: 'zone/#',
    form: true,
    answer(call) {
      const zone = requireZone(call.cloud, call.user, call.pk, 1);
      allowed(zone.home, call.user, 'edit');
      zone.name = nameOf(call.fields);
      return zoneDetail(call);
    },
  },
  {
    method: 'DELETE',
    path: 'zone/#',
    answer({ cloud, user, pk }) {
      const zone = requireZone(cloud, user, pk, 1);
      allowed(zone.home, user, 'edit');
      removeZone(cloud.world, zone);
    },
  },
];
