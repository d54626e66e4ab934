import { memo } from 'react';
import { DeviceControlGrid } from '../../../tiles/DeviceControlGrid';
import { DeviceMetricTile } from '../../../tiles/DeviceMetricTile';
import { type GatewayCounts, gatewayMetrics } from './gatewayView';

interface Props extends GatewayCounts {
  columns: number;
}

/** How many datapoints a gateway has, and how many are well. Drawn anew only with other numbers. */
export const GatewayCounters = memo(function GatewayCounters({ columns, ...counts }: Props) {
  return (
    <DeviceControlGrid
      compact
      fixedColumns
      columns={columns}
      gap={6}
      items={gatewayMetrics(counts)}
      keyExtractor={({ key }) => key}
      renderItem={({ key: _, ...metric }) => <DeviceMetricTile compact {...metric} />}
    />
  );
});
