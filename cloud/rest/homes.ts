import type { Route } from '../api.ts';
import type { Cloud } from '../cloud.ts';
import type { Home, User } from '../records.ts';
import { missing } from '../replies.ts';
import { homeSummary, homeView, zoneView } from '../views.ts';
import { belongsTo } from '../world.ts';

/** Other people's homes look as if they did not exist. */
export function requireHome(cloud: Cloud, user: User, pk: number): Home {
  const home = cloud.world.homes.get(pk);
  if (!home || !belongsTo(user, home)) throw missing('This home no longer exists.');
  return home;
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
    method: 'GET',
    path: 'zone/list/#',
    answer: ({ cloud, user, pk }) =>
      requireHome(cloud, user, pk).zones.map((zone) => zoneView(zone, user)),
  },
];
