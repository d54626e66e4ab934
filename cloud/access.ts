import type { Cloud } from './cloud.ts';
import type { Home, Installed, Level, Member, User, Zone } from './records.ts';
import { forbidden, missing } from './replies.ts';

/** What the role and the zone's own entry give; null outside the home. */
export function levelIn(user: User, zone: Zone): Level | null {
  const { home } = zone;
  if (home.owner === user) return 1;
  const member = memberOf(user, home);
  if (!member) return null;
  if (member.isAdmin) return 1;
  return member.access.find((entry) => entry.zone === zone)?.level ?? 4;
}

export function memberOf(user: User, home: Home): Member | undefined {
  return home.members.find((member) => member.user === user);
}

export function belongsTo(user: User, home: Home): boolean {
  return home.owner === user || memberOf(user, home) !== undefined;
}

/** Owner and admins. */
export function mayEdit(user: User, home: Home): boolean {
  return home.owner === user || memberOf(user, home)?.isAdmin === true;
}

type Right = 'any' | 'edit' | 'owner';

// What belongs to other people answers as if it did not exist.

export function requireHome(cloud: Cloud, user: User, pk: number, right: Right = 'any'): Home {
  return allowed(cloud.world.homes.get(pk), user, right, 'This home no longer exists.');
}

/** The home, when the user belongs to it and has the right there. */
export function allowed(home: Home | undefined, user: User, right: Right, gone?: string): Home {
  if (!home || !belongsTo(user, home)) throw missing(gone);
  const may = { any: true, edit: mayEdit(user, home), owner: home.owner === user };
  if (!may[right]) throw forbidden();
  return home;
}

export function requireZone(cloud: Cloud, user: User, pk: number, level: Level): Zone {
  const zone = cloud.world.zones.get(pk);
  const own = zone && levelIn(user, zone);
  if (!own) throw missing('This room no longer exists.');
  if (own > level) throw forbidden();
  return zone;
}

export function requireDevice(cloud: Cloud, user: User, pk: number, level: Level): Installed {
  const device = cloud.world.devices.get(pk);
  const own = device && levelIn(user, device.zone);
  if (!own) throw missing('This device no longer exists.');
  if (own > level) throw forbidden();
  return device;
}
