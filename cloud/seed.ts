import { seedScenes } from './seedScenes.ts';
import {
  NEWER_RELEASE,
  addDevice,
  addHome,
  addMember,
  addUser,
  addZone,
  emptyWorld,
} from './world.ts';
import type { World } from './world.ts';
import type { Language } from './language.ts';
import type { ChannelData, Home, Installed, Level, Session, User } from './records.ts';

type Row = readonly [pk: number, uiType: number, name: string, outputs?: readonly string[]];

interface ZoneSeed {
  pk: number;
  name: string;
  /** What Demo Member may do there. */
  level?: Level;
  devices: readonly Row[];
}

// The ids stay the same for ever: tests and journeys name them.
const LAKE_HOUSE: readonly ZoneSeed[] = [
  {
    pk: 1,
    name: 'Living room',
    level: 2,
    devices: [
      [1, 1, 'Floor lamp', ['Lamp']],
      [2, 2, 'Ceiling light', ['Centre', 'Edges']],
      [3, 3, 'Wall lights', ['Sofa', 'Bookcase', 'Door']],
      [4, 4, 'Terrace lights', ['Table', 'Steps', 'Trees', 'Wall']],
      [5, 7, 'Lake curtain'],
      [6, 9, 'Shelf lighting'],
      [7, 13, 'Reading lamp'],
      [8, 14, 'Dining table lights', ['Table', 'Sideboard']],
    ],
  },
  {
    pk: 2,
    name: 'Kitchen',
    level: 3,
    devices: [
      [9, 0, 'Kettle plug', ['Kettle']],
      [10, 5, 'Kitchen cooler'],
      [11, 8, 'Fridge plug', ['Fridge']],
      [12, 19, 'Garden relays', ['Lawn', 'Path', 'Pond', 'Fountain']],
      [13, 1, 'Kitchen light', ['Light']],
    ],
  },
  {
    pk: 3,
    name: 'Bedroom',
    level: 1,
    devices: [
      [14, 6, 'Bedroom heating'],
      [15, 10, 'Baby monitor'],
      [16, 16, 'Roof window blind'],
      [17, 17, 'Window shutters', ['Left window', 'Right window']],
      [18, 18, 'Balcony blinds', ['Side', 'Front']],
      [19, 20, 'Wardrobe curtain'],
      [20, 21, 'Bed curtains', ['Left', 'Right']],
    ],
  },
  {
    pk: 4,
    name: 'Bathroom',
    level: 4,
    devices: [
      [21, 12, 'Bathroom lights', ['Light', 'Air freshener', 'Fan', 'Music']],
      [22, 23, 'Boiler'],
      [23, 24, 'Bathroom window', ['Mirror light', 'Shower light', 'Blind']],
      [24, 26, 'Towel dryer'],
    ],
  },
  { pk: 5, name: 'Store room', level: 2, devices: [] },
];

const WORKSHOP: readonly ZoneSeed[] = [
  {
    pk: 6,
    name: 'Hall',
    devices: [
      [25, 11, 'Air conditioner remote'],
      [26, 15, 'Hall bridge'],
      [27, 22, 'Gate remote'],
      [28, 28, 'Shop shutters'],
      [29, 29, 'Front door'],
      [30, 0, 'Workbench plug', ['Workbench']],
    ],
  },
  {
    pk: 7,
    name: 'Suite',
    devices: [
      [31, 25, 'Guest suite'],
      [32, 27, 'Guest studio'],
    ],
  },
  { pk: 8, name: 'Plant room', devices: [[34, 30, 'Heating plant']] },
  // In this room nothing works as it should.
  {
    pk: 10,
    name: 'Old wing',
    devices: [
      [35, 23, 'Old boiler'],
      [36, 15, 'Old bridge'],
      [37, 25, 'Old suite'],
      [38, 6, 'Old heating'],
      [39, 7, 'Old curtain'],
      [40, 11, 'Old remote'],
      [41, 28, 'Old shutters'],
      [42, 29, 'Back door'],
    ],
  },
];

const FAULTS: readonly [pk: number, data: ChannelData][] = [
  [35, { power: 1, temp_water: 19, temp_radiator: 18.5, pressure: 0.4, fault: 5 }],
  [36, { connected: 0, rules: 0, medium: 'none' }],
  [37, { fire_alarm: 1, switch_card: 0 }],
];
const OFFLINE = [30, 38, 39, 40, 41, 42];

const STUDIO: readonly ZoneSeed[] = [
  { pk: 9, name: 'Studio', devices: [[33, 1, 'Studio light', ['Light']]] },
];

/** Where the devices of the floor plan stand, in units of the plan. */
const PLACES: readonly [pk: number, x: number, y: number][] = [
  [1, 60, 90],
  [2, 250, 170],
  [5, 250, 30],
  [9, 560, 100],
  [14, 120, 470],
  [22, 600, 480],
];

export function seedWorld(language: Language, extraSwitches = 0): World {
  const world = emptyWorld(language);
  const owner = addUser(world, person(world, '7700900101', 'owner-pass', 'Owner'), 1);
  const member = addUser(world, person(world, '7700900102', 'member-pass', 'Member'), 2);
  seedSessions(world, owner);

  const lakeHouse = addHome(world, owner, world.say('Lake House'), 1);
  furnish(world, lakeHouse, LAKE_HOUSE);
  lakeHouse.picture = '/media/homes/lake-house.png';
  lakeHouse.plan = { picture: '/media/plan.png', scale: 8 };
  for (const [pk, x, y] of PLACES) device(world, pk).plan = { x, y };
  inviteMember(world, lakeHouse, member);
  markSpecialDevices(world);

  const workshop = addHome(world, owner, world.say('Workshop'), 2);
  furnish(world, workshop, WORKSHOP);
  workshop.picture = '/media/homes/workshop.png';
  device(world, 25).bridgedBy = device(world, 26).devicePk;
  for (const pk of OFFLINE) device(world, pk).online = false;
  for (const [pk, data] of FAULTS) {
    const [channel] = device(world, pk).channels;
    if (channel) channel.data = { ...channel.data, ...data };
  }

  furnish(world, addHome(world, member, world.say('Studio'), 3), STUDIO);
  seedScenes(world);
  addSwitches(world, workshop, extraSwitches);
  return world;
}

function person({ say }: World, phone: string, password: string, lastName: string) {
  return { country: 1, phone, password, firstName: say('Demo'), lastName: say(lastName) };
}

function furnish(world: World, home: Home, zones: readonly ZoneSeed[]) {
  for (const row of zones) {
    const zone = addZone(world, home, world.say(row.name), row.pk);
    for (const [pk, uiType, name, outputs] of row.devices) {
      addDevice(world, zone, {
        pk,
        uiType,
        name: world.say(name),
        outputs: outputs?.map(world.say),
      });
    }
  }
}

function inviteMember(world: World, home: Home, user: User) {
  const levels = new Map(LAKE_HOUSE.map((row) => [row.pk, row.level]));
  for (const entry of addMember(world, home, user).access) {
    entry.level = levels.get(entry.zone.pk) ?? 2;
  }
}

function markSpecialDevices(world: World) {
  // Beyond what a double holds exactly, so that a rounding client shows itself.
  device(world, 2).channels[0]!.version = 9007199254740993n;
  device(world, 2).channels[1]!.version = 9007199254740993n;
  device(world, 12).link = 'WEBSOCKET';
  const outdated = device(world, 13);
  outdated.needsUpdate = true;
  outdated.latest = NEWER_RELEASE;
}

function device(world: World, pk: number): Installed {
  const found = world.devices.get(pk);
  if (!found) throw new Error(`The seed has no device ${pk}`);
  return found;
}

const PAST_SESSIONS = [
  { platform: 'android', deviceName: 'Kitchen tablet', daysAgo: 3 },
  { platform: 'web', deviceName: 'Office computer', daysAgo: 12 },
];

function seedSessions(world: World, user: User) {
  for (const [at, { platform, deviceName, daysAgo }] of PAST_SESSIONS.entries()) {
    const session: Session = {
      pk: at + 1,
      user,
      appId: `seed-${at + 1}`,
      platform,
      deviceName: world.say(deviceName),
      appVersion: 5.76,
      lastOnline: Date.now() - daysAgo * 86_400_000,
    };
    world.sessions.set(session.pk, session);
  }
}

function addSwitches(world: World, home: Home, count: number) {
  for (let at = 0; at < count; at++) {
    const zone = home.zones[at % home.zones.length]!;
    addDevice(world, zone, { uiType: 1, name: `Switch ${at + 1}` });
  }
}
