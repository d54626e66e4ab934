import { i18n } from '../../../i18n/i18n';
import type { Tone } from '../../../theme/palettes';
import { DeviceWidget } from '../../card/DeviceWidget';
import { useConventionalDeviceController } from '../../commands/useConventionalDeviceController';
import type { DeviceWidgetProps } from '../../host/deviceWidgetProps';
import { DeviceControlGrid } from '../../tiles/DeviceControlGrid';
import { DeviceDetails, SectionTitle } from '../../tiles/DeviceDetails';
import { formatDeviceMetric } from '../../tiles/deviceMetric';
import { DeviceMetricTile, type DeviceMetricTileProps } from '../../tiles/DeviceMetricTile';
import { DevicePanel } from '../../tiles/DevicePanel';
import {
  bridgeHealth,
  type BridgeSummary,
  networkPresentation,
  readBridgeSummary,
} from './bridgeSummary';

interface Metric extends DeviceMetricTileProps {
  /** The label on the card. */
  short: string;
}

/** Links local devices to the service. It tells how it stands and takes no commands. */
export function BridgeDevice(props: DeviceWidgetProps) {
  const controller = useConventionalDeviceController(props);
  const { online } = controller;
  const summary = readBridgeSummary(props.reg);
  const health = bridgeHealth(summary, online);
  const metrics = metricsOf(summary, online);
  return (
    <DeviceWidget
      {...props}
      commands={controller}
      active={online && !!summary && summary.medium !== 'none'}
      card={() => (
        <DeviceControlGrid
          compact
          fixedColumns
          columns={3}
          items={metrics}
          renderItem={({ short, ...metric }) => (
            <DeviceMetricTile compact {...metric} label={short} />
          )}
        />
      )}
    >
      <DeviceDetails online={online}>
        <SectionTitle>{i18n.t('bridgeStatus.overview')}</SectionTitle>
        <DeviceControlGrid
          fixedColumns
          columns={3}
          gap={8}
          items={metrics}
          renderItem={({ short: _, ...metric }) => <DeviceMetricTile labelLines={3} {...metric} />}
        />
        <DevicePanel
          icon={health.icon}
          title={health.text}
          hint={i18n.t('bridgeStatus.liveStatusDescription')}
          tone={health.tone}
        />
      </DeviceDetails>
    </DeviceWidget>
  );
}

function metricsOf(summary: BridgeSummary | null, online: boolean): Metric[] {
  const network = networkPresentation(summary, online);
  const count = (value?: number) => formatDeviceMetric(value, 0);
  return [
    {
      short: i18n.t('bridgeStatus.networkShort'),
      label: i18n.t('bridgeStatus.networkMedium'),
      value: network.text,
      icon: network.icon,
      tone: network.tone,
    },
    {
      short: i18n.t('bridgeStatus.devicesShort'),
      label: i18n.t('bridgeStatus.connectedDevices'),
      value: summary ? `${count(summary.connected)} / ${count(summary.configured)}` : count(),
      icon: 'home-group',
      tone: toneOfDevices(summary),
    },
    {
      short: i18n.t('bridgeStatus.rulesShort'),
      label: i18n.t('bridgeStatus.rulesSummary'),
      value: count(summary?.rules),
      icon: 'format-list-checks',
    },
  ];
}

function toneOfDevices(summary: BridgeSummary | null): Tone | undefined {
  if (!summary || summary.connected >= summary.configured) return undefined;
  return summary.connected === 0 ? 'danger' : 'warning';
}
