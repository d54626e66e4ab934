import { allowed, levelIn, requireDevice, requireZone } from '../access.ts';
import type { Call, Route } from '../api.ts';
import { list, pkOf, record, text, whole } from '../fields.ts';
import type { Fields } from '../fields.ts';
import type { Channel, Installed } from '../records.ts';
import { forbidden, invalid } from '../replies.ts';
import { removeDevice } from '../removal.ts';
import { registrationView } from '../views.ts';
import { reorder } from './homes.ts';

function renamedChannels(installed: Installed, fields: Fields): [Channel, string][] {
  if (!('channels' in fields)) return [];
  return list(fields, 'channels').map((value) => {
    const given = record(value, 'A channel');
    const index = whole(given, 'index', 0, 255);
    const channel = installed.channels.find((entry) => entry.index === index);
    if (!channel) throw invalid('The device has no such channel.');
    return [channel, text(given, 'name', 0, 100)];
  });
}

function update({ cloud, user, pk, fields, origin }: Call) {
  const installed = requireDevice(cloud, user, pk, 1);
  const { zone } = installed;
  const name = text(fields, 'name', 1, 100).trim();
  const target = zone.home.zones.find((entry) => entry.pk === pkOf(fields, 'zone_pk'));
  if (!target) throw invalid('This room is not in the home.');
  if (levelIn(user, target) !== 1) throw forbidden();
  for (const [channel, channelName] of renamedChannels(installed, fields)) {
    channel.name = channelName;
  }
  installed.name = name;
  if (target !== zone) {
    zone.devices.splice(zone.devices.indexOf(installed), 1);
    target.devices.push(installed);
    installed.zone = target;
  }
  return registrationView(installed, user, origin);
}

export const DEVICE_ROUTES: readonly Route[] = [
  {
    method: 'GET',
    path: 'registration/#',
    answer: ({ cloud, user, pk, origin }) =>
      registrationView(requireDevice(cloud, user, pk, 3), user, origin),
  },
  { method: 'PUT', path: 'registration/#', answer: update },
  {
    method: 'DELETE',
    path: 'registration/#',
    answer: ({ cloud, user, pk }) => removeDevice(cloud.world, requireDevice(cloud, user, pk, 1)),
  },
  {
    method: 'POST',
    path: 'registration/order/#',
    answer({ cloud, user, pk, fields }) {
      const zone = requireZone(cloud, user, pk, 4);
      allowed(zone.home, user, 'edit');
      reorder(zone.devices, fields);
    },
  },
  {
    method: 'GET',
    path: 'firmware/update/#',
    answer({ cloud, user, pk }) {
      const { zone, current, latest } = requireDevice(cloud, user, pk, 4);
      allowed(zone.home, user, 'edit');
      const { say } = cloud.world;
      const texts = {
        notes: say(latest.notes),
        warnings: say(latest.warnings),
        changes: say(latest.changes),
      };
      return {
        current: { pk: current.pk, version: current.version },
        latest: { ...latest, ...texts },
      };
    },
  },
];
