import type { Route } from '../api.ts';
import type { Cloud } from '../cloud.ts';
import type { Installed, Level, User } from '../records.ts';
import { forbidden, missing } from '../replies.ts';
import { registrationView } from '../views.ts';
import { levelIn } from '../world.ts';

export function requireDevice(cloud: Cloud, user: User, pk: number, level: Level): Installed {
  const device = cloud.world.devices.get(pk);
  const own = device && levelIn(user, device.zone);
  if (!own) throw missing('This device no longer exists.');
  if (own > level) throw forbidden();
  return device;
}

export const DEVICE_ROUTES: readonly Route[] = [
  {
    method: 'GET',
    path: 'registration/#',
    answer: ({ cloud, user, pk, origin }) =>
      registrationView(requireDevice(cloud, user, pk, 3), user, origin),
  },
];
