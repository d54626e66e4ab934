import { isAccessRefused } from '../../../../core/api/http';
import type { ApiRequestOptions } from '../../../../core/api/response';
import { deviceKindOf } from '../../../../core/model/deviceKinds';
import type { Registration, ResourceId } from '../../../../core/model/types';
import { isOlder } from '../model/gatewayModel';
import { gatewayInventoryOwner, gatewayModelOf } from '../model/inventory';
import {
  gatewaySnapshotFingerprint,
  gatewaySnapshotProblem,
  isOnline,
  type SnapshotProblem,
} from '../model/snapshot';

/** Milliseconds for one check, and for each read in it. */
export const GATEWAY_INVENTORY_TIMEOUT = 15_000;
/** Reads that are compared with the one before them. */
const COMPARISONS = 2;

export type RefreshProblem =
  SnapshotProblem | 'timeout' | 'unavailable' | 'permission' | 'identity' | 'offline' | 'changed';

/** Who asks for the check, asked anew at every step: a check that changed hands ends silently. */
export interface RefreshOwner {
  readonly key: string;
  readonly registrationOwner: string;
  readonly pk: ResourceId;
  /** The device is on the screen and the app in front. */
  readonly active: boolean;
  readonly connected: boolean;
}

export type GatewayRead = { ok: true; data: Registration } | { ok: false; status?: number | null };

export interface GatewayInventoryRefreshPorts {
  getOwner: () => RefreshOwner;
  /** Asks the gateway for its state; false when that did not leave. */
  requestState: (options: Pick<ApiRequestOptions, 'signal'>) => Promise<boolean>;
  /** The gateway as the service holds it, with nothing of the app's own in it. */
  requestDetail: (pk: ResourceId, options: ApiRequestOptions) => Promise<GatewayRead>;
  onBegin: () => void;
  /** Follows every beginning: with what was agreed on, what stood in the way, or null when given up. */
  onEnd: (outcome: Registration | RefreshProblem | null) => void;
}

interface Flight {
  readonly owner: RefreshOwner;
  readonly requests: AbortController;
  readonly timer: ReturnType<typeof setTimeout>;
  readonly result: Promise<boolean>;
  readonly settle: (isComplete: boolean) => void;
}

/**
 * Makes sure that all datapoints of a gateway are known: two reads of the service in a row must agree
 * on them, with no other news in between.
 */
export function createGatewayInventoryRefresh({
  getOwner,
  requestState,
  requestDetail,
  onBegin,
  onEnd,
}: GatewayInventoryRefreshPorts) {
  let flight: Flight | null = null;
  let changes = 0;

  function isCurrent(candidate: Flight): boolean {
    const { active, connected, key } = getOwner();
    return candidate === flight && active && connected && key === candidate.owner.key;
  }

  function end(ending: Flight, outcome: Registration | RefreshProblem | null): void {
    if (ending !== flight) return;
    const told = isCurrent(ending) ? outcome : null;
    flight = null;
    clearTimeout(ending.timer);
    ending.requests.abort();
    onEnd(told);
    ending.settle(told !== null && typeof told !== 'string');
  }

  function refresh(): Promise<boolean> {
    if (flight && isCurrent(flight)) return flight.result;
    cancel();
    const owner = getOwner();
    if (!owner.active || !owner.connected) return Promise.resolve(false);
    let settle: Flight['settle'] = () => undefined;
    const result = new Promise<boolean>((resolve) => (settle = resolve));
    const timer = setTimeout(() => end(begun, 'timeout'), GATEWAY_INVENTORY_TIMEOUT);
    const begun: Flight = { owner, requests: new AbortController(), timer, result, settle };
    flight = begun;
    onBegin();
    compareReads(begun).then(
      (outcome) => end(begun, outcome),
      () => end(begun, 'unavailable'),
    );
    return result;
  }

  async function compareReads(current: Flight): Promise<Registration | RefreshProblem> {
    if (!(await requestState({ signal: current.requests.signal }))) return 'unavailable';
    let earlier = await read(current);
    for (let count = 0; count < COMPARISONS && typeof earlier !== 'string'; count += 1) {
      const before = changes;
      const later = await read(current);
      const isUndisturbed = changes === before && typeof later !== 'string';
      if (isUndisturbed && agree(earlier, later)) return later;
      earlier = later;
    }
    return typeof earlier === 'string' ? earlier : 'changed';
  }

  async function read(current: Flight): Promise<Registration | RefreshProblem> {
    // The check was given up: its answer would be thrown away.
    if (!isCurrent(current)) return 'unavailable';
    const { pk, registrationOwner } = current.owner;
    const { signal } = current.requests;
    const reply = await requestDetail(pk, { signal, timeout: GATEWAY_INVENTORY_TIMEOUT });
    if (!reply.ok) return isAccessRefused(reply) ? 'permission' : 'unavailable';
    const { data } = reply;
    const isSame = gatewayInventoryOwner(data) === registrationOwner;
    if (!isSame || deviceKindOf(data).name !== 'modbus') return 'identity';
    if (!isOnline(data)) return 'offline';
    return gatewaySnapshotProblem(data) ?? data;
  }

  function cancel(): void {
    changes += 1;
    if (flight) end(flight, null);
  }

  return {
    /** True when all datapoints are known. A call during a check joins it. */
    refresh,
    cancel,
    /** The gateway told of other datapoints: a read under way cannot confirm the one before it. */
    changed(): void {
      changes += 1;
    },
  };
}

function agree(earlier: Registration, later: Registration): boolean {
  const before = new Map(gatewayModelOf(earlier).records.map((record) => [record.index, record]));
  const wentBack = gatewayModelOf(later).records.some((record) => {
    const held = before.get(record.index);
    return held && isOlder(record, held);
  });
  return !wentBack && gatewaySnapshotFingerprint(earlier) === gatewaySnapshotFingerprint(later);
}
