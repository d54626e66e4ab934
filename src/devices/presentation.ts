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
const SWITCH = toggle('power', 'power');

/** Looks by channel; the last one stands for all that follow. Every other kind has plain switches. */
const OUTPUTS: Readonly<Partial<Record<DeviceKindName, readonly TogglePresentation[]>>> = {
  plug: [toggle('power-plug-outline', 'power-plug')],
  taviroPlug: [toggle('power-socket-eu', 'power-socket-eu')],
  switch1: [LAMP],
  switch2: [LAMP],
  switch3: [LAMP],
  switch4: [LAMP],
  wcSwitch: [
    LAMP,
    toggle('spray-bottle', 'spray-bottle'),
    toggle('fan-off', 'fan'),
    toggle('music-note-outline', 'music-note'),
  ],
  relayBox: [LAMP],
  wcCurtain: [LAMP],
};

export function toggleChannelPresentation(kind: DeviceKindName, index: number): TogglePresentation {
  const outputs = OUTPUTS[kind];
  return outputs?.[index] ?? outputs?.at(-1) ?? SWITCH;
}
