import type { Channel, PlainRecord } from '../../../core/model/types';
import { i18n } from '../../../i18n/i18n';
import { deviceChannelOf } from '../../commands/deviceChannel';
import type { ConventionalDeviceController } from '../../commands/useConventionalDeviceController';
import { channelDisplayName } from '../../tiles/channelDisplayName';
import { DeviceCommandTile } from '../../tiles/DeviceCommandTile';
import type { CurtainCommandSpec } from './curtainCommands';
import { directionOf } from './curtainLayout';

interface DirectionProps {
  controller: ConventionalDeviceController;
  channel: Channel;
  command: CurtainCommandSpec;
  compact?: boolean;
  /** Bears the name of its curtain; the icon tells the way. */
  isNamed?: boolean;
}

/** Moves a curtain one way, or stops it. */
export function DirectionTile({
  controller,
  channel,
  command: { value, labelKey, icon },
  compact,
  isNamed = false,
}: DirectionProps) {
  const { stateOf, freeStateOf, error, send } = deviceChannelOf(controller, channel);
  const isStop = value === 0;
  const isOwn = (patch: PlainRecord) => patch['value'] === value;
  const label = i18n.t(labelKey);
  const name = channelDisplayName(channel);
  return (
    <DeviceCommandTile
      // Whatever the curtain does, it can be stopped.
      {...(isStop ? freeStateOf(isOwn) : stateOf(isOwn))}
      goesOn={isStop}
      // Every direction shows the failure, whichever was pressed: the whole curtain did not answer.
      error={error}
      compact={compact}
      label={isNamed ? name : label}
      accessibilityLabel={`${name}, ${label}`}
      icon={icon}
      active={directionOf(channel) === value}
      onPress={() => send({ value })}
    />
  );
}
