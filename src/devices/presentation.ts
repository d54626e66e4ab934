import type { DeviceKindName } from '../core/model/deviceKinds';
import type { IconFamily, IconName } from '../ui/text/AppIcon';

export interface DeviceIcon {
  icon: IconName;
  iconType: IconFamily;
}

/** The look of an output that is on or off. */
export interface TogglePresentation {
  icon: IconName;
  activeIcon: IconName;
  iconType: IconFamily;
}

const toggle = (icon: IconName, activeIcon: IconName): TogglePresentation => ({
  icon,
  activeIcon,
  iconType: 'MaterialCommunityIcons',
});

const LAMP = toggle('lightbulb-outline', 'lightbulb-on');
const PLUG = toggle('power-plug-outline', 'power-plug');
const SOCKET = toggle('power-socket-eu', 'power-socket-eu');
/** The outputs of a bathroom switch, by channel. */
const BATHROOM = [
  LAMP,
  toggle('spray-bottle', 'spray-bottle'),
  toggle('fan-off', 'fan'),
  toggle('music-note-outline', 'music-note'),
];

export function toggleChannelPresentation(kind: DeviceKindName, index: number): TogglePresentation {
  if (kind === 'plug') return PLUG;
  if (kind === 'taviroPlug') return SOCKET;
  return (kind === 'wcSwitch' && BATHROOM[index]) || LAMP;
}
