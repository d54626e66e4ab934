import { i18n } from '../../../i18n/i18n';
import { DeviceWidget } from '../../card/DeviceWidget';
import { firstChannelOf, type DeviceChannel } from '../../commands/deviceChannel';
import { useConventionalDeviceController } from '../../commands/useConventionalDeviceController';
import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { DeviceCommandTile } from '../../tiles/DeviceCommandTile';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { DeviceDetails, SectionTitle } from '../../tiles/DeviceDetails';
import {
  COOLER_CONTROLS,
  type CoolerControl,
  coolerControlPatch,
  isCommandOf,
  isRunning,
  readCoolerState,
} from './coolerState';

/** Blows air over water: a pump and a fan with two speeds. */
export function CoolerDevice(props: DeviceWidgetProps) {
  const controller = useConventionalDeviceController(props);
  const channel = firstChannelOf(controller);
  const controls = (compact: boolean) => (
    <DeviceControlGrid
      compact={compact}
      fixedColumns
      columns={3}
      gap={compact ? 6 : undefined}
      items={COOLER_CONTROLS}
      renderItem={(control) => <ControlTile {...{ control, channel, compact }} />}
    />
  );
  return (
    <DeviceWidget
      {...props}
      commands={controller}
      active={COOLER_CONTROLS.some((control) => isRunning(channel.data, control))}
      isUnknown={!readCoolerState(channel.data)}
      card={() => controls(true)}
    >
      <DeviceDetails online={controller.online}>
        <SectionTitle>{i18n.t('home.deviceControls')}</SectionTitle>
        {controls(false)}
      </DeviceDetails>
    </DeviceWidget>
  );
}

interface ControlProps {
  control: CoolerControl;
  channel: DeviceChannel;
  compact: boolean;
}

function ControlTile({ control, channel, compact }: ControlProps) {
  const { data, error, send, stateOf } = channel;
  const { pending, disabled } = stateOf((patch) => isCommandOf(data, control, patch));
  const patch = coolerControlPatch(data, control);
  return (
    <DeviceCommandTile
      label={i18n.t(control.label)}
      icon={control.icon}
      active={isRunning(data, control)}
      pending={pending}
      // Every control shows the failure, whichever was pressed: the whole cooler did not answer.
      error={error}
      disabled={disabled || !patch}
      compact={compact}
      onPress={() => send(patch)}
    />
  );
}
