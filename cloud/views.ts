import { levelIn, mayEdit } from './access.ts';
import type { Channel, Home, Installed, Member, Scene, User, Zone } from './records.ts';

/** Picture addresses name the host that the request named, so that every client reaches them. */
export function address(origin: string, path: string | null): string | null {
  return path && origin + path;
}

export function timeText(ms: number): string {
  return new Date(ms).toISOString().replace(/\.\d+Z$/, '+00:00');
}

export function homeSummary(home: Home, origin: string) {
  return {
    pk: home.pk,
    name: home.name,
    family_pic: address(origin, home.picture),
    icon_name: home.icon,
  };
}

export function homeView(home: Home, user: User, origin: string) {
  const isOwner = home.owner === user;
  return {
    ...homeSummary(home, origin),
    permission: { edit: mayEdit(user, home), delete: isOwner, leave: !isOwner },
    floor_plan_active: home.plan !== null,
    floor_plan_pic: address(origin, home.plan?.picture ?? null),
    floor_plan_scale: home.plan?.scale ?? 1,
    zones: home.zones
      .filter((zone) => levelIn(user, zone) !== 4)
      .map((zone) => ({
        ...zoneView(zone, user),
        registrations: zone.devices.map((device) => registrationView(device, user, origin)),
      })),
  };
}

export function zoneView(zone: Zone, user: User) {
  return { pk: zone.pk, name: zone.name, permission: { level: levelIn(user, zone) } };
}

export function registrationView(installed: Installed, user: User, origin: string) {
  const manages = levelIn(user, installed.zone) === 1;
  const { zone, plan, product } = installed;
  return {
    pk: installed.pk,
    name: installed.name,
    family: { pk: zone.home.pk, name: zone.home.name },
    zone: { pk: zone.pk, name: zone.name },
    permission: { edit: manages, edit_channels: manages, edit_zone: manages, update: manages },
    floor_plan_active: plan !== null,
    floor_plan_x: plan?.x ?? 0,
    floor_plan_y: plan?.y ?? 0,
    device: {
      pk: installed.devicePk,
      device_id: installed.deviceId,
      device_type: installed.link,
      ui_type: product.uiType,
      mac_address: installed.mac,
      part_number: installed.partNumber,
      product: {
        key: product.key,
        name: product.name,
        ui_type: product.uiType,
        product_pic: address(origin, product.picture),
      },
      is_online: installed.online,
      needs_firmware_update: installed.needsUpdate,
      bridged_by: installed.bridgedBy,
      settings: installed.settings,
      firmware: { version: installed.current.version },
      company: { warranty_duration: 'P24M' },
      unpack_date: installed.unpacked,
      rssi: installed.rssi,
      channels: installed.channels.map(channelView),
      ...(product.uiType === 30 && { gateway_status: gatewayStatus(installed) }),
    },
  };
}

export function channelView({ pk, index, name, version, data }: Channel) {
  return { pk, index, name, version, data };
}

function gatewayStatus({ channels }: Installed) {
  const live = channels.filter(({ data }) => data.enabled === true);
  return {
    enabled_channels: live.length,
    configured_channels: live.length,
    version: Object.fromEntries(
      live.map(({ index, version, described }) => [index, described ?? version]),
    ),
    channel_capacity: 256,
  };
}

/** A device's report: no rights and no settings, since partial ones would take values away. */
export function reportView(installed: Installed, channels: readonly unknown[]) {
  return {
    command: 'new_state',
    registration: {
      pk: installed.pk,
      device: {
        pk: installed.devicePk,
        device_id: installed.deviceId,
        mac_address: installed.mac,
        ui_type: installed.product.uiType,
        bridged_by: installed.bridgedBy,
        is_online: installed.online,
        needs_firmware_update: installed.needsUpdate,
        channels,
      },
    },
  };
}

export function personView(user: User, origin: string) {
  return {
    pk: user.pk,
    first_name: user.firstName,
    last_name: user.lastName,
    profile_pic: address(origin, user.picture),
  };
}

export function memberView(member: Member, caller: User, origin: string) {
  return {
    pk: member.pk,
    user: personView(member.user, origin),
    is_admin: member.isAdmin,
    permission: { edit: member.home.owner === caller },
  };
}

export function sceneView(scene: Scene) {
  const { active } = scene;
  return {
    pk: scene.pk,
    name: scene.name,
    description: scene.description,
    state: active ? 1 : 2,
    family: { pk: scene.home.pk },
    moments: scene.moments.map((moment) => ({ ...moment, active })),
    conditions: scene.conditions.map((condition) => ({ ...condition, active })),
    actions: scene.actions,
  };
}
