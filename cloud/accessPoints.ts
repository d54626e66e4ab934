import type { AccessPoint, JoinedDevice } from './records.ts';
import type { Cloud } from './cloud.ts';
import { CATALOGUE } from './catalogue.ts';
import { macOf } from './world.ts';
import type { World } from './world.ts';

export const NETWORKS = [
  { ssid: 'Maple', rssi: -47, secure: true },
  { ssid: 'Maple Guest', rssi: -52, secure: false },
  { ssid: 'Harbour View', rssi: -71, secure: true },
  { ssid: 'Number 14', rssi: -83, secure: true },
];
const MAPLE_PASSWORD = 'maple-wifi';

const SCAN_MS = 1000;
const TEST_MS = 2000;
const FAREWELL_MS = 5000;
const RETURN_MS = 60_000;

export function accessPointOf(world: World, product: number): AccessPoint | undefined {
  const known = world.accessPoints.get(product);
  const entry = CATALOGUE.find(({ pk }) => pk === product);
  if (known || !entry) return known;
  const fresh = openAccessPoint(world, product, entry.uiType, entry.isOld === true);
  world.accessPoints.set(product, fresh);
  return fresh;
}

function openAccessPoint(world: World, product: number, uiType: number, isOld: boolean) {
  // Far above the numbers of installed devices.
  const mac = macOf(0xa0_0000 + world.nextPk('accessPoint'));
  const fresh: AccessPoint = {
    product,
    uiType,
    isOld,
    mac,
    isOpen: true,
    status: 'idle',
    scan: 'none',
  };
  return fresh;
}

export function startScan(cloud: Cloud, point: AccessPoint) {
  if (point.scan === 'scanning') return;
  point.scan = 'scanning';
  cloud.clock.after(SCAN_MS, () => {
    point.scan = 'ready';
  });
}

export function takeCredentials(
  cloud: Cloud,
  point: AccessPoint,
  credentials: { ssid: string; password: string; regId: string },
) {
  const { ssid, password, regId } = credentials;
  const joins = ssid === 'Maple Guest' || (ssid === 'Maple' && password === MAPLE_PASSWORD);
  const join = () => remember(cloud.world, point, regId);
  cloud.world.joined.delete(point.mac);
  if (point.isOld) {
    close(cloud, point);
    if (joins) cloud.clock.after(TEST_MS, join);
    return;
  }
  point.status = 'testing';
  wait(cloud, point, TEST_MS, () => {
    point.status = joins ? 'success' : 'failed';
    if (!joins) return;
    join();
    wait(cloud, point, FAREWELL_MS, () => close(cloud, point));
  });
}

function wait(cloud: Cloud, point: AccessPoint, delayMs: number, step: () => void) {
  point.timer?.cancel();
  point.timer = cloud.clock.after(delayMs, step);
}

/** The device leaves its access point, and opens it again after a minute. */
function close(cloud: Cloud, point: AccessPoint) {
  point.isOpen = false;
  wait(cloud, point, RETURN_MS, () => {
    cloud.world.joined.delete(point.mac);
    point.isOpen = true;
    point.status = 'idle';
  });
}

function remember(world: World, point: AccessPoint, regId: string) {
  const { mac, uiType, product } = point;
  const devicePk = world.nextPk('device');
  world.joined.set(mac, { mac, uiType, product, regId, devicePk, deviceId: `sim-${devicePk}` });
}

/** The device is in a home now: its product's next one waits to be set up. */
export function replaceAccessPoint(world: World, { product, mac }: JoinedDevice) {
  const point = world.accessPoints.get(product);
  if (point?.mac !== mac) return;
  point.timer?.cancel();
  const next = openAccessPoint(world, product, point.uiType, point.isOld);
  world.accessPoints.set(product, next);
}
