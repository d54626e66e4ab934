import { i18n } from '../../../i18n/i18n';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme } from '../../../theme/ThemeProvider';
import type { IconName } from '../../../ui/text/AppIcon';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { formatDeviceMetric } from '../../tiles/deviceMetric';
import { DeviceMetricTile } from '../../tiles/DeviceMetricTile';
import { toneText } from '../toneText';
import type { DoorbellFeedback, DoorbellMode } from './doorbellModel';

interface StatusTile {
  label: string;
  value: string;
  unit?: string;
  color?: string;
  icon: IconName;
}

const MODES: Readonly<
  Record<DoorbellMode, { color: 'accent' | 'warning' | 'danger'; icon: IconName }>
> = {
  free: { color: 'accent', icon: 'door-open' },
  welcome: { color: 'warning', icon: 'hand-wave' },
  trigger: { color: 'danger', icon: 'motion-sensor' },
};

interface Props {
  feedback: DoorbellFeedback;
  /** For the card. */
  compact?: boolean;
}

/** Who stands at the door, and whether it rings. */
export function StatusTiles({ feedback, compact = false }: Props) {
  const { theme } = useActiveTheme();
  return (
    <DeviceControlGrid
      compact={compact}
      fixedColumns
      columns={3}
      gap={compact ? 6 : 8}
      items={statusTiles(feedback, theme)}
      renderItem={(tile) => <DeviceMetricTile compact={compact} {...tile} />}
    />
  );
}

function statusTiles(
  { mode, ringing, distanceMm }: DoorbellFeedback,
  theme: Readonly<Theme>,
): StatusTile[] {
  const bell = ringing === null ? 'unavailable' : ringing ? 'ringingActive' : 'ringingIdle';
  return [
    {
      label: i18n.t('doorbell.currentZone'),
      value: i18n.t(mode ? `doorbell.mode_${mode}` : 'doorbell.statusWaiting'),
      color: toneText(theme, mode ? MODES[mode].color : 'warning'),
      icon: mode ? MODES[mode].icon : 'door-open',
    },
    {
      label: i18n.t('doorbell.ringing'),
      value: i18n.t(`doorbell.${bell}`),
      color: ringing ? toneText(theme, 'danger') : theme.textPrimary,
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
