import { DeviceWidget } from '../../card/DeviceWidget';
import { useConventionalDeviceController } from '../../commands/useConventionalDeviceController';
import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { SwitchTile } from '../../tiles/SwitchTile';
import { CurtainDetails } from './CurtainDetails';
import {
  type CurtainLayout,
  curtainParts,
  directionOf,
  isMoving,
  quickCommands,
} from './curtainLayout';
import { DirectionTile } from './DirectionTile';

/** One or more motorised curtains, some with switches beside them. */
export function CurtainDevice({
  curtainChannelIndices,
  toggleChannelIndices,
  orientations,
  ...props
}: DeviceWidgetProps & CurtainLayout) {
  const { reg } = props;
  const controller = useConventionalDeviceController(props);
  const parts = curtainParts(controller.channels, {
    curtainChannelIndices,
    toggleChannelIndices,
    orientations,
  });
  const curtains = parts.curtains.map(({ channel }) => channel);
  const quick = quickCommands(parts);
  return (
    <DeviceWidget
      {...props}
      commands={controller}
      active={curtains.some(isMoving)}
      isUnknown={curtains.length > 0 && curtains.every((curtain) => directionOf(curtain) === null)}
      card={() => (
        <DeviceControlGrid
          compact
          columns={quick.length}
          gap={6}
          items={quick}
          renderItem={(item) =>
            'toggle' in item ? (
              <SwitchTile minimal {...{ reg, controller }} channel={item.toggle} />
            ) : (
              <DirectionTile
                compact
                {...{ controller, command: item.command, isNamed: item.isNamed }}
                channel={item.curtain.channel}
              />
            )
          }
        />
      )}
    >
      <CurtainDetails {...{ reg, controller, parts }} />
    </DeviceWidget>
  );
}
