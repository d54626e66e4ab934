import type { Home, Installed, Member, Scene, Zone } from './records.ts';
import { stopTimers } from './world.ts';
import type { World } from './world.ts';

/** Takes the device out of its home, and out of every scene. */
export function removeDevice(world: World, installed: Installed) {
  stopTimers(installed);
  installed.zone.devices = without(installed.zone.devices, installed);
  world.devices.delete(installed.pk);
  const channels = new Set(installed.channels.map(({ pk }) => pk));
  for (const scene of installed.zone.home.scenes) {
    scene.conditions = scene.conditions.filter(({ channel }) => !channels.has(channel));
    scene.actions = scene.actions.filter(({ channel }) => !channels.has(channel));
  }
}

export function removeZone(world: World, zone: Zone) {
  for (const device of zone.devices) removeDevice(world, device);
  for (const member of zone.home.members) {
    for (const entry of member.access) if (entry.zone === zone) world.access.delete(entry.pk);
    member.access = member.access.filter((entry) => entry.zone !== zone);
  }
  zone.home.zones = without(zone.home.zones, zone);
  world.zones.delete(zone.pk);
}

export function removeMember(world: World, member: Member) {
  for (const entry of member.access) world.access.delete(entry.pk);
  member.home.members = without(member.home.members, member);
  world.members.delete(member.pk);
}

export function removeScene(world: World, scene: Scene) {
  scene.timer?.cancel();
  scene.home.scenes = without(scene.home.scenes, scene);
  world.scenes.delete(scene.pk);
}

export function removeHome(world: World, home: Home) {
  for (const scene of home.scenes) removeScene(world, scene);
  for (const zone of home.zones) removeZone(world, zone);
  for (const member of home.members) removeMember(world, member);
  world.homes.delete(home.pk);
}

// A new list: the callers above walk the old one while it empties.
function without<T>(list: readonly T[], item: T): T[] {
  return list.filter((entry) => entry !== item);
}
