import type { Registration } from '../../../../core/model/types';
import { type GatewayQuality, MODBUS_GATEWAY_QUALITY } from '../model/format';
import type { ModbusGatewayModel } from '../model/gatewayModel';
import { type GatewayInventory, gatewayInventoryOf, gatewayModelOf } from '../model/inventory';
import { qualityNow } from '../model/points';
import { isOnline } from '../model/snapshot';
import type { RefreshProblem } from './createGatewayInventoryRefresh';

/** How the last check of the datapoints went. */
export type GatewayCheck = 'settled' | 'running' | 'interrupted' | RefreshProblem;

type InventoryPhase = 'unverified' | 'checking' | 'complete' | 'incomplete' | 'error';

/** A gateway as people see it: what it told, and how far that can be relied on. */
export interface GatewayState extends Pick<ModbusGatewayModel, 'points' | 'status'> {
  readonly inventory: Pick<GatewayInventory, 'epoch' | 'basis'> & {
    readonly phase: InventoryPhase;
    /** Why the last check failed. */
    readonly error: RefreshProblem | null;
  };
  /** Some channel cannot be read, or the status. */
  readonly malformed: boolean;
  /** All datapoints are known as they are: only then any is commanded. */
  readonly synchronized: boolean;
  /** How many datapoints there are, and how many stand so. */
  readonly summary: Readonly<Record<'enabled' | 'online' | 'stale' | 'error', number>>;
}

export function gatewayStateOf(registration: Registration, check: GatewayCheck): GatewayState {
  const { points, status, valid, synchronized } = gatewayModelOf(registration);
  const { epoch, basis, conflict } = gatewayInventoryOf(registration);
  const settled = epoch > 0 ? 'complete' : 'unverified';
  const known = conflict === null ? settled : 'incomplete';
  const { phase, error } = phaseOf(check, known);
  const isReachable = isOnline(registration);
  const countOf = (quality: GatewayQuality) =>
    points.filter((point) => qualityNow(point, isReachable) === quality).length;
  return {
    points,
    status,
    inventory: { epoch, basis, phase, error },
    malformed: !valid,
    synchronized: phase === settled && (basis === 'cloud' ? valid : synchronized),
    summary: {
      enabled: points.length,
      online: points.filter(({ online }) => online && isReachable).length,
      stale: countOf(MODBUS_GATEWAY_QUALITY.STALE),
      error: countOf(MODBUS_GATEWAY_QUALITY.ERROR),
    },
  };
}

function phaseOf(
  check: GatewayCheck,
  known: InventoryPhase,
): Pick<GatewayState['inventory'], 'phase' | 'error'> {
  if (check === 'settled') return { phase: known, error: null };
  if (check === 'running') return { phase: 'checking', error: null };
  if (check === 'interrupted') return { phase: 'incomplete', error: null };
  return { phase: 'error', error: check };
}

/** The gateway's setting that stops commands. */
export const isGatewayLocked = ({ device }: Registration) => Number(device.settings?.lock) === 1;
