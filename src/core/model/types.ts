/** Ids arrive as numbers or as texts; they compare as texts. */
export type ResourceId = number | string;

export type PlainRecord = Record<string, unknown>;

/** Unsigned 64-bit counter: a safe integer, or its digits when it is larger. */
export type VersionValue = number | string | bigint;

/** One output or sensor of a device. `data` holds the state keys of its device type. */
export interface Channel {
  pk?: ResourceId | null;
  index?: number;
  name?: string;
  version?: VersionValue | null;
  data: PlainRecord;
}

/** Services answer with a list; older records hold channels under text keys. Both forms are kept. */
export type ChannelContainer = readonly Channel[] | Readonly<Record<string, Channel>>;

export interface Product {
  key?: string;
  name: string;
  ui_type?: number;
  product_pic?: string | null;
}

export interface Device {
  pk: ResourceId;
  device_id: string;
  device_type?: string;
  ui_type?: number;
  mac_address?: string;
  part_number?: string;
  product?: Product;
  is_online?: boolean;
  needs_firmware_update?: boolean;
  /** The pk of the bridge device through which this one talks, if any. */
  bridged_by?: ResourceId | null;
  settings?: PlainRecord;
  firmware?: { version?: string };
  company?: { warranty_duration?: string };
  unpack_date?: string | null;
  /** Signal strength in percent. */
  rssi?: number | null;
  channels: ChannelContainer;
  gateway_status?: PlainRecord;
}

export interface RegistrationPermission {
  edit?: boolean;
  edit_channels?: boolean;
  edit_zone?: boolean;
  update?: boolean;
}

/** One installed device in a room. */
export interface Registration {
  pk: ResourceId;
  name: string;
  family?: { pk: ResourceId; name?: string };
  zone?: { pk: ResourceId; name?: string };
  permission?: RegistrationPermission;
  floor_plan_active?: boolean;
  floor_plan_x?: number;
  floor_plan_y?: number;
  device: Device;
  /** Belongs to the demo home: there is no device behind it. */
  __mock?: boolean;
}

export interface Zone {
  pk: ResourceId;
  name: string;
  permission?: { level?: number };
  registrations: readonly Registration[];
}

export interface FamilySummary {
  pk: ResourceId;
  name: string;
  family_pic?: string | null;
  icon_name?: string;
}

export interface FamilyPermission {
  edit?: boolean;
  delete?: boolean;
  leave?: boolean;
}

/** A home with its rooms and devices, cut to what the current user may see. */
export interface Family extends FamilySummary {
  permission?: FamilyPermission;
  floor_plan_active?: boolean;
  floor_plan_pic?: string | null;
  floor_plan_scale?: number;
  zones: readonly Zone[];
  /** It has rooms that the user may not enter. */
  hasClosedZones?: boolean;
}

export type FamilySelectionStatus =
  'restoring' | 'empty' | 'ready' | 'switching' | 'refreshing' | 'error';

/** What the app asks of the service. `pk` names a registration, or the scene to launch. */
export interface OutgoingMessage {
  command: 'update_state' | 'get_state' | 'launch_scene' | 'firmware_update' | 'settings_update';
  pk: ResourceId;
  /** The channel that `data` is written to. */
  index?: number;
  data?: PlainRecord;
  settings?: PlainRecord;
}
