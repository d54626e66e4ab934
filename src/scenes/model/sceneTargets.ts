import { isMockRegistrationPk, SHOW_MOCK_SCENE_DEVICES } from '../../core/flags';
import { deviceKindOf } from '../../core/model/deviceKinds';
import { isResourceID, sameID } from '../../core/model/records';
import type { Channel, Family, Registration, ResourceId } from '../../core/model/types';
import { channelsInOrder, type IndexedChannel } from '../../devices/commands/channels';
import { createMockDeviceRegistrations } from '../../devices/demo/demoHome';
import { isDemoDevice } from '../../devices/deviceIdentity';
import { channelDisplayName } from '../../devices/tiles/channelDisplayName';

/** Scenes name a device by one of its channels alone. */
export type SceneChannel = IndexedChannel & { readonly pk: ResourceId };

/** What a trigger watches or an action drives. */
export interface SceneTarget {
  readonly registration: Registration;
  readonly channel: SceneChannel;
}

/** Targets by the pk of their channel. One that is missing has left the home. */
export type SceneTargets = Readonly<Partial<Record<string, SceneTarget>>>;

export function sceneChannelsOf(registration: Registration): SceneChannel[] {
  return channelsInOrder(registration).filter(isAddressed);
}

const isAddressed = (channel: IndexedChannel): channel is SceneChannel => isResourceID(channel.pk);

/**
 * The first channel while none is named. One that has gone is null: what was meant for it must not
 * reach another one.
 */
export function sceneChannelFor(
  registration: Registration,
  channelPk?: ResourceId | null,
): SceneChannel | null {
  const channels = sceneChannelsOf(registration);
  const found = channelPk == null ? channels[0] : channels.find(({ pk }) => sameID(pk, channelPk));
  return found ?? null;
}

export const sceneChannelLabel = (channel: Pick<Channel, 'name' | 'index'> | null): string =>
  channelDisplayName(channel ?? {});

/** Which output of the device is meant; empty where other words of the element say it. */
export function outputLabel({ registration, channel }: SceneTarget): string {
  const label = sceneChannelLabel(channel);
  // A gateway's datapoint is named with what happens to it.
  const isNamed = label === registration.name || deviceKindOf(registration).name === 'modbus';
  return isNamed ? '' : label;
}

export const isMockSceneRegistration = (registration: Registration): boolean =>
  isDemoDevice(registration) || isMockRegistrationPk(registration.pk);

/** The devices that scenes can use, or one of every kind in a build that shows them. */
export function registrationsOf(family: Family | null): Registration[] {
  if (SHOW_MOCK_SCENE_DEVICES) return createMockDeviceRegistrations();
  return family?.zones.flatMap((zone) => zone.registrations) ?? [];
}

/** Where the channels stand in the home now. */
export function findSceneTargets(
  family: Family | null,
  channelPks: readonly ResourceId[],
): SceneTargets {
  const wanted = new Set(channelPks.map(String));
  const found: Record<string, SceneTarget> = {};
  for (const registration of wanted.size ? registrationsOf(family) : []) {
    for (const channel of sceneChannelsOf(registration)) {
      if (wanted.has(String(channel.pk))) found[String(channel.pk)] = { registration, channel };
    }
  }
  return found;
}
