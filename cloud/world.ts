import { randomUUID } from 'node:crypto';
import { kindOf } from './devices/kinds.ts';
import { gatewayStart } from './devices/gatewayPoints.ts';
import { inLanguage } from './language.ts';
import type { Language } from './language.ts';
import type {
  Access,
  AccessPoint,
  Channel,
  ChannelData,
  Home,
  Installed,
  JoinedDevice,
  Member,
  Picture,
  Product,
  Release,
  Scene,
  Session,
  User,
  Zone,
} from './records.ts';

type Kind =
  | 'access'
  | 'accessPoint'
  | 'action'
  | 'channel'
  | 'condition'
  | 'device'
  | 'home'
  | 'member'
  | 'moment'
  | 'registration'
  | 'scene'
  | 'session'
  | 'user'
  | 'zone';

/** Everything that the service knows. A restart or a reset makes a new one from the seed. */
export interface World {
  language: Language;
  /** Puts an English text of the seed into the world's language. */
  say: (english: string) => string;
  users: Map<number, User>;
  sessions: Map<number, Session>;
  /** Sessions by their token. */
  tokens: Map<string, Session>;
  homes: Map<number, Home>;
  zones: Map<number, Zone>;
  members: Map<number, Member>;
  access: Map<number, Access>;
  devices: Map<number, Installed>;
  scenes: Map<number, Scene>;
  /** Access points of new devices, by product. */
  accessPoints: Map<number, AccessPoint>;
  /** Devices that came through one, by MAC address. */
  joined: Map<string, JoinedDevice>;
  /** Pictures that users sent, by the last part of their address. */
  pictures: Map<string, Picture>;
  /** Codes that were sent and not used up: country, number and reason. */
  codes: Set<string>;
  /** A new id, never given before for this kind of record. */
  nextPk(kind: Kind): number;
}

// The seed names its own ids below these.
const FIRST_FREE_PK = 1000;
const FIRST_FREE_CHANNEL = 100_000;

export function emptyWorld(language: Language): World {
  const last = new Map<Kind, number>([['channel', FIRST_FREE_CHANNEL]]);
  return {
    language,
    say: (english) => inLanguage(language, english),
    users: new Map(),
    sessions: new Map(),
    tokens: new Map(),
    homes: new Map(),
    zones: new Map(),
    members: new Map(),
    access: new Map(),
    devices: new Map(),
    scenes: new Map(),
    accessPoints: new Map(),
    joined: new Map(),
    pictures: new Map(),
    codes: new Set(),
    nextPk(kind) {
      const pk = last.get(kind) ?? FIRST_FREE_PK;
      last.set(kind, pk + 1);
      return pk;
    },
  };
}

export function addHome(world: World, owner: User, name: string, pk = world.nextPk('home')): Home {
  const home: Home = {
    pk,
    name,
    icon: 'home',
    picture: null,
    plan: null,
    owner,
    ownerPk: world.nextPk('member'),
    zones: [],
    members: [],
    scenes: [],
  };
  world.homes.set(pk, home);
  return home;
}

export function addZone(world: World, home: Home, name: string, pk = world.nextPk('zone')): Zone {
  const zone: Zone = { pk, name, home, devices: [] };
  world.zones.set(pk, zone);
  home.zones.push(zone);
  for (const member of home.members) grantAccess(world, member, zone);
  return zone;
}

export function addMember(world: World, home: Home, user: User): Member {
  const member: Member = {
    pk: world.nextPk('member'),
    user,
    home,
    isAdmin: false,
    access: [],
  };
  world.members.set(member.pk, member);
  home.members.push(member);
  for (const zone of home.zones) grantAccess(world, member, zone);
  return member;
}

function grantAccess(world: World, member: Member, zone: Zone) {
  const entry: Access = { pk: world.nextPk('access'), member, zone, level: 2 };
  world.access.set(entry.pk, entry);
  member.access.push(entry);
}

export function addUser(
  world: World,
  fields: Pick<User, 'country' | 'phone' | 'password' | 'firstName' | 'lastName'>,
  pk = world.nextPk('user'),
): User {
  const user: User = {
    ...fields,
    pk,
    city: '',
    birthDate: '',
    picture: null,
    google: null,
    code: randomUUID(),
  };
  world.users.set(pk, user);
  return user;
}

const FIRST_RELEASE: Release = {
  pk: 1,
  version: '1.0',
  necessary: false,
  notes: '',
  warnings: '',
  changes: '',
};

export const NEWER_RELEASE: Release = {
  pk: 2,
  version: '1.1',
  necessary: true,
  notes: 'Switching is quicker and the device reconnects sooner.',
  warnings: 'Keep the device powered until the update has finished.',
  changes: 'Faster switching. Quicker reconnection after a power cut.',
};

export function productOf(world: World, uiType: number): Product {
  const kind = kindOf(uiType);
  return {
    key: kind.key,
    name: world.say(kind.name),
    uiType,
    picture: `/media/products/${kind.picture}.png`,
  };
}

export interface NewDevice {
  uiType: number;
  name: string;
  /** Names of its channels, as far as they have any. */
  outputs?: readonly string[];
  /** Only the seed names ids. */
  pk?: number;
  devicePk?: number;
  deviceId?: string;
  mac?: string;
  regId?: string;
}

export function addDevice(world: World, zone: Zone, fresh: NewDevice): Installed {
  const pk = fresh.pk ?? world.nextPk('registration');
  const devicePk = fresh.devicePk ?? (fresh.pk ? 100 + fresh.pk : world.nextPk('device'));
  const kind = kindOf(fresh.uiType);
  const installed: Installed = {
    pk,
    name: fresh.name,
    zone,
    plan: null,
    devicePk,
    deviceId: fresh.deviceId ?? `sim-${pk}`,
    link: 'MQTT',
    mac: fresh.mac ?? macOf(devicePk),
    partNumber: `SH-${String(fresh.uiType).padStart(2, '0')}`,
    product: productOf(world, fresh.uiType),
    online: true,
    needsUpdate: false,
    bridgedBy: null,
    settings: Object.fromEntries(kind.settings.map((key) => [key, START_SETTINGS[key] ?? 0])),
    current: FIRST_RELEASE,
    latest: FIRST_RELEASE,
    regId: fresh.regId ?? null,
    unpacked: fresh.pk ? '2025-03-21' : new Date().toISOString().slice(0, 10),
    rssi: 62 + (pk % 7) * 5,
    channels: startChannels(world, fresh),
    conduct: usualConduct(),
    operation: null,
    timers: new Map(),
  };
  world.devices.set(pk, installed);
  zone.devices.push(installed);
  return installed;
}

export function usualConduct(): Installed['conduct'] {
  return { silent: false, replyMs: 0, outcome: {}, firmware: { install: true } };
}

const START_SETTINGS: Record<string, number> = { networkled: 1, localapi: 1, backlight: 60 };

function startChannels(world: World, fresh: NewDevice): Channel[] {
  const kind = kindOf(fresh.uiType);
  const data =
    fresh.uiType === 30 ? gatewayStart(world.say) : kind.channels.map((channel) => channel.start);
  return data.map((start, index) => ({
    pk: fresh.pk ? fresh.pk * 100 + index : world.nextPk('channel'),
    index,
    name: fresh.outputs?.[index] ?? channelName(world, fresh.name, start, index, data.length),
    version: Object.keys(start).length > 0 ? 1n : 0n,
    data: start,
    ...(fresh.uiType === 30 && { described: 1n }),
  }));
}

function channelName(
  { language, say }: World,
  device: string,
  { title }: ChannelData,
  index: number,
  count: number,
) {
  if (typeof title === 'string') return title;
  return count > 1 ? `${say('Output')} ${(index + 1).toLocaleString(language)}` : device;
}

// Locally administered addresses, so that none belongs to a real device.
export function macOf(number: number): string {
  const digits = number.toString(16).padStart(8, '0').toUpperCase();
  return `02:00:${digits.match(/../g)!.join(':')}`;
}

/** Clears what the device was in the middle of. */
export function stopTimers(installed: Installed) {
  for (const timer of installed.timers.values()) timer.cancel();
  installed.timers.clear();
}
