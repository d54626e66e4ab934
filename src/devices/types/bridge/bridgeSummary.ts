import { channelVersion } from '../../../core/model/channelVersion';
import type { MergeRule } from '../../../core/model/mergeRules';
import type { Channel, Registration } from '../../../core/model/types';
import { countText } from '../../../i18n/countText';
import { i18n, type PlainTextKey } from '../../../i18n/i18n';
import type { Tone } from '../../../theme/palettes';
import type { IconName } from '../../../ui/text/AppIcon';

/** How the bridge reaches the service. */
type Medium = 'ethernet' | 'wifi' | 'none';

export interface BridgeSummary {
  /** How many local devices are connected to the bridge, and how many it knows. */
  connected: number;
  configured: number;
  rules: number;
  medium: Medium;
}

const MEDIA: readonly Medium[] = ['ethernet', 'wifi', 'none'];

const isCount = (value: unknown): value is number => Number.isInteger(value) && Number(value) >= 0;
const isSummary = ({ index }: Channel) => index === 0;

/** What the bridge reports of itself; null when any of it is missing or broken. */
export function readBridgeSummary({ device }: Registration): BridgeSummary | null {
  const channel = Object.values(device.channels).find(isSummary);
  if (!channel) return null;
  const { connected, configured, rules, medium: reported } = channel.data;
  const medium = MEDIA.find((name) => name === reported);
  const isVersioned = channel.version == null || channelVersion(channel.version) !== null;
  return medium && isVersioned && isCount(connected) && isCount(configured) && isCount(rules)
    ? { connected, configured, rules, medium }
    : null;
}

/** A broken report takes nothing away of what is known. Reports older than that never get here. */
export const mergeBridgeRegistration: MergeRule = (held, _news, merged) => {
  if (!readBridgeSummary(held) || readBridgeSummary(merged)) return merged;
  const known = Object.values(held.device.channels).filter(isSummary);
  const others = Object.values(merged.device.channels).filter((channel) => !isSummary(channel));
  return { ...merged, device: { ...merged.device, channels: [...known, ...others] } };
};

export interface Presentation {
  icon: IconName;
  text: string;
  tone: Tone;
}

const present = (icon: IconName, key: PlainTextKey, tone: Tone): Presentation => ({
  icon,
  text: i18n.t(key),
  tone,
});

export function networkPresentation(summary: BridgeSummary | null, online: boolean): Presentation {
  if (!online) return present('cloud-off-outline', 'bridgeStatus.mediumOffline', 'offline');
  switch (summary?.medium) {
    case undefined:
      return present('sync-alert', 'bridgeStatus.syncingShort', 'warning');
    case 'ethernet':
      return present('lan', 'bridgeStatus.mediumEthernet', 'success');
    case 'wifi':
      return present('wifi', 'bridgeStatus.mediumWifi', 'accent');
    case 'none':
      return present('wifi-off', 'bridgeStatus.mediumNone', 'warning');
  }
}

/** Whether the bridge reaches its local devices. */
export function bridgeHealth(summary: BridgeSummary | null, online: boolean): Presentation {
  if (!online) return present('cloud-off-outline', 'public.offline', 'offline');
  if (!summary) return present('sync-alert', 'bridgeStatus.waiting', 'warning');
  const { connected, configured } = summary;
  if (configured === 0) {
    return present('information-outline', 'bridgeStatus.noDevicesConfigured', 'textSecondary');
  }
  if (connected >= configured) {
    return present('check-circle-outline', 'bridgeStatus.allDevicesConnected', 'success');
  }
  if (connected === 0) {
    return present('alert-circle-outline', 'bridgeStatus.noDevicesConnected', 'danger');
  }
  const text = countText('bridgeStatus.devicesDisconnected', configured - connected);
  return { icon: 'alert-outline', text, tone: 'warning' };
}
