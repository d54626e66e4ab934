import { useState } from 'react';
import type { Registration, ResourceId } from '../../../core/model/types';
import { type SceneChannel, sceneChannelFor } from '../../model/sceneTargets';

/** The chosen output of a device: that of what is edited, or the first one. */
export function useSceneChannel(
  registration: Registration,
  initial: { channelPk: ResourceId } | null,
): [channel: SceneChannel | null, choose: (channel: SceneChannel) => void] {
  const [pk, setPk] = useState(initial?.channelPk);
  return [sceneChannelFor(registration, pk), (channel) => setPk(channel.pk)];
}
