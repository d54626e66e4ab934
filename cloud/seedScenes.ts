import { writeTime } from './calendar.ts';
import type { ChannelData, Moment, Predicate, Scene } from './records.ts';
import type { World } from './world.ts';

interface Row {
  pk: number;
  home: number;
  name: string;
  description: string;
  /** Without a time and a condition the scene runs only by hand. */
  at?: Omit<Moment, 'pk'>;
  when?: { device: number; channel?: number; condition: Predicate };
  off?: true;
  actions: readonly { device: number; channel?: number; value?: number; data?: ChannelData }[];
}

const DAILY = 2;
const WEEKLY = 3;
const MONTHLY = 4;

// A scene that ran by itself soon after the start would surprise whoever tries something else.
const QUIET_MS = 3_600_000;
const DAY_MS = 86_400_000;

/** Every day at this hour, or only from the next such day of the month on. */
function from(hour: number, minute: number, repeat: Moment['repeat'], monthDay?: number) {
  const date = new Date();
  date.setHours(hour, minute, 0, 0);
  while (
    date.getTime() < Date.now() + QUIET_MS ||
    (monthDay !== undefined && date.getDate() !== monthDay)
  ) {
    date.setTime(date.getTime() + DAY_MS);
  }
  return { time: writeTime(date), repeat };
}

function rows(): readonly Row[] {
  return [
    {
      pk: 1,
      home: 1,
      name: 'Good evening',
      description: 'Warm light in the living room',
      at: from(19, 30, DAILY),
      actions: [
        { device: 1, value: 1 },
        { device: 7, value: 1, data: { brightness: 45 } },
        { device: 6, value: 1, data: { red: 255, green: 150, blue: 60, brightness: 60 } },
      ],
    },
    {
      pk: 2,
      home: 1,
      name: 'Weekend morning',
      description: 'Open the curtain, slowly',
      at: from(9, 0, WEEKLY),
      actions: [{ device: 5, value: 1 }],
    },
    {
      pk: 3,
      home: 1,
      name: 'Air the house',
      description: 'At the end of the month',
      at: from(11, 0, MONTHLY, 31),
      actions: [{ device: 10, data: { pump: 0, fan: 2 } }],
    },
    {
      pk: 4,
      home: 1,
      name: 'Cold bedroom',
      description: 'Heat when it gets below 17 °C',
      when: { device: 14, condition: { key: 'temp', op: '<', val: 17 } },
      actions: [{ device: 14, value: 0, data: { fan: 4, mode: 1, dtemp: 22 } }],
    },
    {
      pk: 5,
      home: 1,
      name: 'Film night',
      description: 'Dark room, a little light on the shelf',
      actions: [
        { device: 1, value: 0 },
        { device: 5, value: 2 },
        { device: 6, value: 1, data: { red: 70, green: 90, blue: 255, brightness: 25 } },
      ],
    },
    {
      pk: 6,
      home: 1,
      name: 'Holiday lights',
      description: 'Only while we are away',
      at: from(20, 45, DAILY),
      off: true,
      actions: [{ device: 3, value: 1 }],
    },
    {
      pk: 7,
      home: 1,
      name: 'Good morning',
      description: '',
      at: from(7, 15, DAILY),
      actions: [{ device: 2, value: 1 }],
    },
    {
      pk: 8,
      home: 1,
      name: 'Kettle on',
      description: 'Ready for breakfast, off after ten minutes',
      at: from(7, 20, DAILY),
      actions: [{ device: 9, value: 1, data: { duration: 600 } }],
    },
    {
      pk: 9,
      home: 1,
      name: 'Dinner',
      description: '',
      at: from(18, 45, DAILY),
      actions: [{ device: 8, value: 1, data: { brightness: 70 } }],
    },
    {
      pk: 10,
      home: 1,
      name: 'Terrace off',
      description: '',
      at: from(23, 0, DAILY),
      actions: [{ device: 4, value: 0 }],
    },
    {
      pk: 11,
      home: 1,
      name: 'Dry towels',
      description: '',
      at: from(6, 45, DAILY),
      actions: [{ device: 24, value: 2 }],
    },
    {
      pk: 12,
      home: 1,
      name: 'Good night',
      description: 'Everything off in the living room',
      at: from(23, 30, DAILY),
      actions: [
        { device: 1, value: 0 },
        { device: 2, value: 0 },
        { device: 2, channel: 1, value: 0 },
        { device: 7, value: 0, data: { brightness: 45 } },
      ],
    },
    {
      pk: 13,
      home: 2,
      name: 'Cool the hall',
      description: '',
      actions: [{ device: 25, value: 0, data: { channel: 13, pairing: 0 } }],
    },
    {
      pk: 14,
      home: 2,
      name: 'Guests arrive',
      description: 'Light in the suite',
      actions: [{ device: 31, value: 0, data: { switch_ch1: 1 } }],
    },
    {
      pk: 15,
      home: 2,
      name: 'Close the shop',
      description: 'All shutters down',
      actions: [{ device: 28, data: { action: 'send', curtain: 33, command: 'down' } }],
    },
    {
      pk: 16,
      home: 2,
      name: 'Try the bell',
      description: '',
      actions: [{ device: 29, data: { action: 'ring' } }],
    },
    {
      pk: 17,
      home: 2,
      name: 'Hot supply',
      description: 'Run the pump above 80 °C',
      when: { device: 34, condition: { key: 'value', op: '>', val: 80 } },
      actions: [{ device: 34, channel: 2, data: { action: 'write', value: true } }],
    },
  ];
}

export function seedScenes(world: World) {
  for (const row of rows()) {
    const home = world.homes.get(row.home);
    if (!home) throw new Error(`The seed has no home ${row.home}`);
    const scene: Scene = {
      pk: row.pk,
      name: world.say(row.name),
      description: world.say(row.description),
      home,
      active: !row.off && (row.at !== undefined || row.when !== undefined),
      moments: row.at ? [{ pk: row.pk, ...row.at }] : [],
      conditions: row.when ? [{ pk: row.pk, ...conditionOf(world, row.when) }] : [],
      actions: row.actions.map((action, at) => ({
        pk: row.pk * 10 + at,
        ...actionOf(world, action),
      })),
    };
    world.scenes.set(scene.pk, scene);
    home.scenes.push(scene);
  }
}

function channelOf(world: World, device: number, index = 0) {
  const channel = world.devices.get(device)?.channels[index];
  if (!channel) throw new Error(`The seed has no channel ${index} of device ${device}`);
  return channel;
}

function conditionOf(world: World, { device, channel, condition }: NonNullable<Row['when']>) {
  const target = channelOf(world, device, channel);
  const { datapoint_id, revision } = target.data;
  return {
    channel: target.pk,
    condition:
      typeof datapoint_id === 'string'
        ? { ...condition, datapoint_id, revision: Number(revision) }
        : condition,
  };
}

function actionOf(world: World, { device, channel, value, data = {} }: Row['actions'][number]) {
  const target = channelOf(world, device, channel);
  const { datapoint_id } = target.data;
  return {
    channel: target.pk,
    registration: device,
    ...(value !== undefined && { value }),
    data: datapoint_id === undefined ? data : { ...data, datapoint_id },
  };
}
