import { i18n } from '../../../i18n/i18n';
import { useShortWindow } from '../../../ui/surface/useShortWindow';
import { DeviceWidget } from '../../card/DeviceWidget';
import { canManageDeviceMechanisms } from '../../deviceAccess';
import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { formatDeviceMetric } from '../../tiles/deviceMetric';
import { DeviceMetricTile } from '../../tiles/DeviceMetricTile';
import { NO_COMMANDS } from '../noCommands';
import { SoravelModal } from './SoravelModal';
import { type CurtainBadge, soravelSummary } from './soravelModel';
import { useSoravelController } from './useSoravelController';

const BADGES: readonly CurtainBadge[] = ['complete', 'partial', 'empty'];

/** Up to 32 curtains that one device moves by radio, with what it learned from their remotes. */
export function SoravelRFDevice(props: DeviceWidgetProps) {
  const controller = useSoravelController(props);
  const summary = soravelSummary(controller.paired);
  return (
    <DeviceWidget
      {...props}
      wide
      fill
      // Only a low window scrolls as a whole. In others the list of curtains scrolls above its controls.
      scrollable={useShortWindow()}
      commands={NO_COMMANDS}
      active={summary.configured > 0}
      isUnknown={!summary.ready}
      card={() => (
        <DeviceControlGrid
          compact
          fixedColumns
          columns={3}
          gap={6}
          items={BADGES}
          renderItem={(badge) => (
            <DeviceMetricTile
              compact
              label={i18n.t(`soravel.badge_${badge}`)}
              value={formatDeviceMetric(summary.ready ? summary[badge] : null, 0)}
            />
          )}
        />
      )}
    >
      <SoravelModal
        controller={controller}
        canManage={canManageDeviceMechanisms(controller.access)}
      />
    </DeviceWidget>
  );
}
