import { deviceKindOf } from '../../core/model/deviceKinds';
import type { Channel, Registration } from '../../core/model/types';
import { isWcPulse, isWcSwitch, wcChannelReady } from '../commands/deviceCommandBuilder';
import type { ConventionalDeviceController } from '../commands/useConventionalDeviceController';
import { toggleChannelPresentation } from '../presentation';
import { DeviceChannelTile } from './DeviceChannelTile';

interface Props {
  reg: Registration;
  controller: ConventionalDeviceController;
  channel: Channel;
  /** For a card: without the state in words. */
  minimal?: boolean;
}

/** Switches one output of any device that has some. */
export function SwitchTile({ reg, controller, channel, minimal = false }: Props) {
  const { index = 0 } = channel;
  const { canControl, online, pending, errors, commandStates } = controller;
  const command = commandStates[index];
  const isReady = !isWcSwitch(reg) || wcChannelReady(reg, channel);
  return (
    <DeviceChannelTile
      {...toggleChannelPresentation(deviceKindOf(reg).name, index)}
      channel={channel}
      minimal={minimal}
      momentary={isWcPulse(reg, index)}
      pending={index in pending}
      error={errors[index]}
      unconfirmed={command?.status === 'unconfirmed'}
      dispatched={command?.dispatched}
      disabled={!canControl || !online || !isReady}
      onPress={(value) =>
        // A retry repeats all that was asked for, a timer included.
        errors[index]
          ? controller.retryChannelData(index)
          : controller.sendChannelData(index, { value })
      }
    />
  );
}
