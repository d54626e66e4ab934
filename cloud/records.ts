import type { Timer } from './clock.ts';

/** 1 edit, 2 use, 3 view, 4 blocked. */
export type Level = 1 | 2 | 3 | 4;

export interface Picture {
  type: string;
  bytes: Buffer;
}

export interface User {
  pk: number;
  country: number;
  phone: string;
  password: string;
  firstName: string;
  lastName: string;
  city: string;
  birthDate: string;
  /** Address below /media, or null. */
  picture: string | null;
  google: { email: string; picture: string | null } | null;
  /** Content of the QR code with which others add this user to a home. */
  code: string;
}

export interface Session {
  pk: number;
  user: User;
  appId: string;
  platform: string;
  deviceName: string;
  appVersion: number;
  lastOnline: number;
}

export interface Home {
  pk: number;
  name: string;
  icon: string;
  picture: string | null;
  plan: { picture: string; scale: number } | null;
  owner: User;
  /** Names the owner among the members of the home. */
  ownerPk: number;
  zones: Zone[];
  members: Member[];
  scenes: Scene[];
}

export interface Zone {
  pk: number;
  name: string;
  home: Home;
  devices: Installed[];
}

export interface Access {
  pk: number;
  member: Member;
  zone: Zone;
  level: Level;
}

export interface Member {
  pk: number;
  user: User;
  home: Home;
  isAdmin: boolean;
  /** One for each zone; kept, but without effect, while the member is an admin. */
  access: Access[];
}

/** The state keys of one channel. Replaced, never changed, so that reports can share it. */
export type ChannelData = Readonly<Record<string, unknown>>;

export interface Channel {
  pk: number;
  index: number;
  name: string;
  version: bigint;
  data: ChannelData;
  /** Gateways: the version that last changed what the datapoint is, not only its value. */
  described?: bigint;
}

export interface Product {
  key: string;
  name: string;
  uiType: number;
  picture: string | null;
}

export interface Release {
  pk: number;
  version: string;
  necessary: boolean;
  notes: string;
  warnings: string;
  changes: string;
}

/** How the operations of a device end; what is not given ends as usual. */
export interface Outcome {
  learn?: 'success' | 'timeout';
  /** Curtains that a sweep does not reach. */
  missing?: readonly number[];
  /** The states that a gateway reports of a write, in their order. */
  write?: readonly string[];
  error?: string;
  /** Milliseconds between two reports. */
  stepMs?: number;
}

/** How tests make one device behave. */
export interface Conduct {
  /** "commands" leaves only `get_state` answered, "all" nothing. */
  silent: false | 'commands' | 'all';
  /** Milliseconds that the device takes before it acts on a frame. */
  replyMs: number;
  outcome: Outcome;
  firmware: { steps?: readonly { afterMs: number; state: string }[]; install: boolean };
}

/** A device together with its place in a home. */
export interface Installed {
  pk: number;
  name: string;
  zone: Zone;
  plan: { x: number; y: number } | null;
  devicePk: number;
  deviceId: string;
  link: 'MQTT' | 'WEBSOCKET';
  mac: string;
  partNumber: string;
  product: Product;
  online: boolean;
  needsUpdate: boolean;
  bridgedBy: number | null;
  settings: Record<string, number>;
  current: Release;
  latest: Release;
  /** The request with which the device was set up; null for those of the seed. */
  regId: string | null;
  unpacked: string;
  rssi: number;
  channels: Channel[];
  conduct: Conduct;
  /** Last report of the operation that runs on channel 0, if one does. */
  operation: ChannelData | null;
  /** Steps to come, by name. */
  timers: Map<string, Timer>;
}

export interface Moment {
  pk: number;
  time: string;
  repeat: 1 | 2 | 3 | 4 | 5;
}

export interface Condition {
  pk: number;
  channel: number;
  condition: Predicate;
}

export interface Action {
  pk: number;
  channel: number;
  registration: number;
  value?: unknown;
  data: ChannelData;
}

export interface Scene {
  pk: number;
  name: string;
  description: string;
  home: Home;
  active: boolean;
  moments: Moment[];
  conditions: Condition[];
  actions: Action[];
  /** Rings at its next moment. */
  timer?: Timer;
}

export const OPERATORS = ['==', '!=', '>', '>=', '<', '<='] as const;

/** What a device trigger waits for. */
export interface Predicate {
  key: string;
  op: (typeof OPERATORS)[number];
  val: boolean | number | bigint | string;
  datapoint_id?: string;
  revision?: number;
}

/** The Wi-Fi access point that a new device opens while it is being set up. */
export interface AccessPoint {
  product: number;
  uiType: number;
  /** Older firmware answers no status and no networks, and leaves as soon as it has credentials. */
  isOld: boolean;
  mac: string;
  isOpen: boolean;
  status: 'idle' | 'testing' | 'success' | 'failed';
  scan: 'none' | 'scanning' | 'ready';
  /** What it waits for; new credentials end the wait. */
  timer?: Timer;
}

/** A device that reached the household's Wi-Fi and can be registered, once or again. */
export interface JoinedDevice {
  mac: string;
  uiType: number;
  product: number;
  /** The request with which it was set up. */
  regId: string;
  devicePk: number;
  deviceId: string;
}
