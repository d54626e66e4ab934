import { i18n } from '../../../i18n/i18n';
import type { Tone } from '../../../theme/palettes';
import type { IconName } from '../../../ui/text/AppIcon';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { formatDeviceMetric } from '../../tiles/deviceMetric';
import { DeviceMetricTile, type DeviceMetricTileProps } from '../../tiles/DeviceMetricTile';
import type { DoorbellFeedback, DoorbellMode } from './doorbellModel';

const MODES: Readonly<Record<DoorbellMode, { tone: Tone; icon: IconName }>> = {
  free: { tone: 'accent', icon: 'door-open' },
  welcome: { tone: 'warning', icon: 'hand-wave' },
  trigger: { tone: 'danger', icon: 'motion-sensor' },
};

interface Props {
  feedback: DoorbellFeedback;
  /** For the card. */
  compact?: boolean;
}

/** Who stands at the door, and whether it rings. */
export function StatusTiles({ feedback, compact = false }: Props) {
  return (
    <DeviceControlGrid
      compact={compact}
      fixedColumns
      columns={3}
      gap={compact ? 6 : 8}
      items={statusTiles(feedback)}
      renderItem={(tile) => <DeviceMetricTile compact={compact} {...tile} />}
    />
  );
}

function statusTiles({ mode, ringing, distanceMm }: DoorbellFeedback): DeviceMetricTileProps[] {
  const bell = ringing === null ? 'unavailable' : ringing ? 'ringingActive' : 'ringingIdle';
  return [
    {
      label: i18n.t('doorbell.currentZone'),
      value: i18n.t(mode ? `doorbell.mode_${mode}` : 'doorbell.statusWaiting'),
      tone: mode ? MODES[mode].tone : 'warning',
      icon: mode ? MODES[mode].icon : 'door-open',
    },
    {
      label: i18n.t('doorbell.ringing'),
      value: i18n.t(`doorbell.${bell}`),
      tone: ringing ? 'danger' : undefined,
      icon: ringing ? 'bell-ring-outline' : 'bell-outline',
    },
    {
      label: i18n.t('doorbell.latestDistance'),
      value: formatDeviceMetric(distanceMm, 0),
      unit: distanceMm === null ? undefined : i18n.t('doorbell.mm'),
      icon: 'map-marker-distance',
    },
  ];
}
