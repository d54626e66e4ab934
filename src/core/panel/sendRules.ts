import { accessForLevel } from '../model/access';
import { allCommandFields, DEVICE_KINDS, isManaged } from '../model/deviceKinds';
import { idText, isPlainRecord, registrations, sameID } from '../model/records';
import type { Channel, OutgoingMessage, PlainRecord, Registration } from '../model/types';
import { featureAllowed, homeAccessible, homeAllowed, sceneAllowed, scopedFamily } from './policy';
import type { PanelOwner, PanelState } from './types';

const fields = DEVICE_KINDS.flatMap(allCommandFields);
const managedKeys = fields.filter(([, field]) => isManaged(field, field.min)).map(([key]) => key);

/** Everyday operation of any kind of device. Any other key may only repeat what the channel holds. */
const CONTROL_KEYS = new Set([
  ...DEVICE_KINDS.flatMap(({ ownCommands = [] }) => ownCommands),
  ...fields.map(([key]) => key).filter((key) => !managedKeys.includes(key)),
]);

const ALLOWED_ACTIONS: ReadonlySet<unknown> = new Set(
  DEVICE_KINDS.flatMap(({ actions = [] }) => actions),
);

/** Refused even where they repeat what the channel holds. */
const FORBIDDEN_KEYS = ['switches', 'relays', 'sensor', 'sensors'];

export function maySend(
  state: PanelState,
  message: OutgoingMessage,
  owner: PanelOwner | null | undefined,
): boolean {
  if (!state.enabled) return true;
  if (!isOwner(state, owner) || !isOperable(state)) return false;
  // A question changes nothing, and shows nothing that the rules hide. A panel that may ask none would
  // wake up to what was, and never notice that its line is dead.
  if ((state.validating || state.sleeping) && message.command !== 'get_state') return false;
  switch (message.command) {
    case 'launch_scene':
      return mayLaunch(state, message.pk);
    case 'get_state':
      return isInHome(state, message.pk);
    case 'update_state':
      return mayUpdate(state, message);
    case 'firmware_update':
    case 'settings_update':
      return false;
  }
}

function isOwner(state: PanelState, owner: PanelOwner | null | undefined): boolean {
  return (
    !!owner &&
    owner.policyGeneration === state.policyGeneration &&
    owner.sessionGeneration === state.sessionGeneration
  );
}

function isOperable(state: PanelState): boolean {
  const home = state.config?.homeID;
  return (
    state.status === 'ready' &&
    !!state.foreground &&
    state.network !== false &&
    homeAllowed(state.config, home) &&
    homeAccessible(state, home)
  );
}

function mayLaunch(state: PanelState, scene: unknown): boolean {
  const known = state.availableSceneIDs?.includes(idText(scene) ?? '') ?? false;
  return known && sceneAllowed(state.config, scene);
}

function isInHome({ family, config }: PanelState, pk: unknown): boolean {
  const isShown = sameID(family?.pk, config?.homeID);
  return isShown && registrations(family).some((registration) => sameID(registration.pk, pk));
}

function findTarget(state: PanelState, pk: unknown) {
  if (!featureAllowed(state.config, 'devices')) return null;
  for (const zone of scopedFamily(state.family, state.config)?.zones ?? []) {
    const registration = zone.registrations.find((entry) => sameID(entry.pk, pk));
    if (registration) {
      return { registration, access: accessForLevel(zone.permission?.level, !state.validating) };
    }
  }
  return null;
}

function mayUpdate(state: PanelState, message: OutgoingMessage): boolean {
  const target = findTarget(state, message.pk);
  if (!target?.access.canUse || !isPlainRecord(message.data)) return false;
  const channel = findChannel(target.registration, message.index);
  return !!channel && isEverydayPatch(message.data, channel.data);
}

function findChannel(registration: Registration, index: unknown): Channel | undefined {
  const wanted = idText(index);
  const entries = Object.entries(registration.device.channels);
  return entries.find(
    ([key, channel]) => wanted !== null && Number(channel.index ?? key) === Number(wanted),
  )?.[1];
}

function isEverydayPatch(patch: PlainRecord, held: PlainRecord): boolean {
  if (Number(patch['pairing']) === 1) return false;
  if (patch['action'] && !ALLOWED_ACTIONS.has(patch['action'])) return false;
  if (FORBIDDEN_KEYS.some((key) => key in patch)) return false;
  return Object.entries(patch).every(
    ([key, value]) => CONTROL_KEYS.has(key) || JSON.stringify(value) === JSON.stringify(held[key]),
  );
}
