import type { Registration } from '../core/model/types';
import type { IconFamily, IconName } from '../ui/text/AppIcon';
import { deviceType } from './commands/deviceCommandBuilder';

export interface DeviceIcon {
  icon: IconName;
  iconType: IconFamily;
}

const community = (icon: IconName): DeviceIcon => ({ icon, iconType: 'MaterialCommunityIcons' });
const material = (icon: IconName): DeviceIcon => ({ icon, iconType: 'MaterialIcons' });

const LAMPS = community('lightbulb-group-outline');
const CURTAIN = community('curtains');
const DIMMER = community('brightness-6');
const REMOTE = community('remote');

const ICONS: Readonly<Record<number, DeviceIcon>> = {
  0: community('power-plug'),
  1: community('lightbulb-outline'),
  2: LAMPS,
  3: LAMPS,
  4: LAMPS,
  5: community('air-conditioner'),
  6: material('thermostat'),
  7: CURTAIN,
  8: community('power-socket-eu'),
  9: community('led-strip-variant'),
  10: community('waveform'),
  11: community('remote-tv'),
  12: community('light-switch'),
  13: DIMMER,
  14: DIMMER,
  15: community('router-wireless'),
  16: CURTAIN,
  17: CURTAIN,
  18: CURTAIN,
  19: community('electric-switch'),
  20: CURTAIN,
  21: CURTAIN,
  22: REMOTE,
  23: community('water-boiler'),
  24: CURTAIN,
  25: material('hotel'),
  26: community('tumble-dryer'),
  27: community('home-thermometer-outline'),
  28: REMOTE,
  29: community('doorbell-video'),
  30: community('lan-connect'),
};

export interface DevicePresentation extends DeviceIcon {
  /** Not a number when the device does not say what it is. */
  uiType: number;
}

export function devicePresentation(registration: Registration): DevicePresentation {
  const uiType = deviceType(registration);
  return { uiType, ...(ICONS[uiType] ?? material('devices-other')) };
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
/** The outputs of a bathroom switch, by channel. */
const BATHROOM = [
  LAMP,
  toggle('spray-bottle', 'spray-bottle'),
  toggle('fan-off', 'fan'),
  toggle('music-note-outline', 'music-note'),
];

export function toggleChannelPresentation(uiType: unknown, index: unknown): TogglePresentation {
  if (Number(uiType) === 0) return PLUG;
  return (Number(uiType) === 12 && BATHROOM[Number(index)]) || LAMP;
}
