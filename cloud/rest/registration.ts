import type { AccessPoint } from '../records.ts';
import {
  NETWORKS,
  accessPointOf,
  replaceAccessPoint,
  startScan,
  takeCredentials,
} from '../accessPoints.ts';
import { requireHome } from '../access.ts';
import type { Call, OpenCall, Route } from '../api.ts';
import { later, report } from '../devices/reports.ts';
import { pkOf, record, text } from '../fields.ts';
import { HangUp, Refusal, missing } from '../replies.ts';
import { registrationView } from '../views.ts';
import { addDevice, addZone, productOf } from '../world.ts';

const FIRST_SIGN_MS = 2000;

/** Puts a device that has joined the Wi-Fi into a home. Clients repeat this until it works. */
function register({ cloud, user, fields, origin }: Call) {
  const { world } = cloud;
  const home = requireHome(cloud, user, pkOf(fields, 'family_pk'), 'edit');
  const regId = text(fields, 'reg_id', 1);
  const mac = text(record(fields.module_info, 'module_info'), 'mac_address', 1);

  const installed = [...world.devices.values()].find((device) => device.mac === mac);
  if (installed && installed.regId === regId && installed.zone.home === home) {
    return registrationView(installed, user, origin);
  }
  if (installed) {
    throw new Refusal(403, { error: 'This device already belongs to a home.', status: 0 });
  }
  const device = world.joined.get(mac);
  if (device?.regId !== regId) throw missing('The device is not online yet.');

  const zone = home.zones[0] ?? addZone(world, home, world.say('My room'));
  const { uiType, devicePk, deviceId } = device;
  const { name } = productOf(world, uiType);
  const fresh = addDevice(world, zone, { uiType, name, devicePk, deviceId, mac, regId });
  replaceAccessPoint(world, device);
  fresh.online = false;
  later(cloud, fresh, 'first sign', FIRST_SIGN_MS, () => {
    fresh.online = true;
    report(cloud, fresh, fresh.channels);
  });
  return registrationView(fresh, user, origin);
}

export const REGISTRATION_ROUTES: readonly Route[] = [
  { method: 'POST', path: 'registration/0', answer: register },
];

/** The access point of a new device. One that is closed does not answer at all. */
function reach({ cloud, pk }: OpenCall): AccessPoint {
  const point = accessPointOf(cloud.world, pk);
  if (!point) throw missing('There is no such access point.');
  if (!point.isOpen) throw new HangUp();
  return point;
}

function reachNew(call: OpenCall): AccessPoint {
  const point = reach(call);
  if (point.isOld) throw missing('Not found');
  return point;
}

/** Spoken by the device itself, on its own network. */
export const ACCESS_POINT_ROUTES: readonly Route[] = [
  {
    method: 'GET',
    path: 'ap/#/api/registration/info',
    open: true,
    answer(call) {
      const { mac, uiType } = reach(call);
      return { mac_address: mac, model: productOf(call.cloud.world, uiType).key };
    },
  },
  {
    method: 'GET',
    path: 'ap/#/api/registration/status',
    open: true,
    answer: (call) => ({ status: reachNew(call).status }),
  },
  {
    method: 'GET',
    path: 'ap/#/api/registration/networks',
    open: true,
    answer(call) {
      const point = reachNew(call);
      if (point.scan === 'none' || call.query.get('refresh') === '1') startScan(call.cloud, point);
      const ready = point.scan === 'ready';
      return { status: ready ? 'ready' : 'scanning', networks: ready ? NETWORKS : [] };
    },
  },
  {
    method: 'POST',
    path: 'ap/#/api/registration/credentials',
    form: true,
    open: true,
    answer(call) {
      const { fields, cloud } = call;
      const point = reach(call);
      const ssid = text(fields, 'ssid', 1);
      const password = text(fields, 'password');
      takeCredentials(cloud, point, { ssid, password, regId: text(fields, 'reg_id', 1) });
    },
  },
];
