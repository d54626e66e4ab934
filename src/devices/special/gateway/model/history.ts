import type { ModbusDatapoint } from './datapoint';
import { MODBUS_GATEWAY_HISTORY_CHARTS } from './format';

type Chart = (typeof MODBUS_GATEWAY_HISTORY_CHARTS)[number];

/** The app keeps no history: it is offered only where the caller can draw one. */
export function shouldOfferModbusGatewayHistory(
  { history }: Pick<ModbusDatapoint, 'history'>,
  canDraw: boolean,
): boolean {
  return history.enabled && canDraw;
}

export function shouldShowModbusGatewayHistoryPreview(
  point: Pick<ModbusDatapoint, 'history' | 'display'>,
  canDraw: boolean,
): boolean {
  return shouldOfferModbusGatewayHistory(point, canDraw) && point.display.showHistory;
}

export function resolveModbusGatewayHistoryChart(
  point: Pick<ModbusDatapoint, 'history' | 'semantic' | 'widget'>,
  supported: readonly Chart[] = MODBUS_GATEWAY_HISTORY_CHARTS,
): Chart | null {
  return (
    [point.history.chart, usualChart(point)].find((chart) => supported.includes(chart)) ??
    supported[0] ??
    null
  );
}

function usualChart({ semantic, widget }: Pick<ModbusDatapoint, 'semantic' | 'widget'>): Chart {
  if (semantic === 'counter' || semantic === 'energy') return 'bar';
  const hasStates = ['boolean', 'select'].includes(widget);
  return hasStates || semantic === 'status' || semantic === 'alarm' ? 'step' : 'line';
}
