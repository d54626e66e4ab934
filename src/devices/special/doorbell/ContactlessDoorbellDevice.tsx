import { DeviceWidget } from '../../card/DeviceWidget';
import { canManageDeviceMechanisms } from '../../deviceAccess';
import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { NO_COMMANDS } from '../noCommands';
import { ContactlessDoorbellModal } from './ContactlessDoorbellModal';
import { StatusTiles } from './StatusTiles';
import { useContactlessDoorbellController } from './useContactlessDoorbellController';

/** A doorbell that sees who comes close, and rings without being touched. */
export function ContactlessDoorbellDevice(props: DeviceWidgetProps) {
  const controller = useContactlessDoorbellController(props);
  const { feedback, access } = controller;
  return (
    <DeviceWidget
      {...props}
      commands={NO_COMMANDS}
      active={feedback.ringing === true || feedback.mode === 'trigger'}
      card={() => <StatusTiles compact feedback={feedback} />}
    >
      <ContactlessDoorbellModal
        controller={controller}
        canManage={canManageDeviceMechanisms(access)}
      />
    </DeviceWidget>
  );
}
