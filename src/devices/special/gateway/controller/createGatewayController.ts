import type { ToldChannels } from '../../../../core/family/heldDevice';
import type { LiveHome } from '../../../../core/family/liveHome';
import type { Registration } from '../../../../core/model/types';
import { createStore, type Unsubscribe } from '../../../../core/shapes/store';
import type { DeviceLine } from '../../../commands/createDeviceLine';
import { isVoid } from '../../../commands/lineAnswer';
import { buildModbusGatewayIntent } from '../model/command';
import { canControlModbusGatewayPoint } from '../model/control';
import type { ModbusDatapoint } from '../model/datapoint';
import { gatewayInventoryOf, gatewayInventoryOwner, gatewayModelOf } from '../model/inventory';
import { modbusGatewayIdentityKey } from '../model/points';
import {
  gatewayConfigurationFingerprint,
  isOnline,
  reconcileGatewaySnapshot,
} from '../model/snapshot';
import {
  createGatewayInventoryRefresh,
  type GatewayInventoryRefreshPorts,
} from './createGatewayInventoryRefresh';
import { createGatewayDrafts } from './createGatewayDrafts';
import { createGatewayWrites } from './createGatewayWrites';
import { type GatewayCheck, gatewayStateOf, isGatewayLocked } from './gatewayState';

/** Milliseconds that the gateway has for its last word on a command. */
const WRITE_TIMEOUT = 30_000;
/** A pulse is reported only when it is over. */
const PULSE_TIMEOUT = 75_000;
export interface GatewayControllerPorts extends Pick<
  GatewayInventoryRefreshPorts,
  'requestDetail'
> {
  /** Puts what was found out about the gateway into the live home. */
  change: LiveHome['change'];
  /** A new random UUID. */
  drawId: () => string;
}

/**
 * Knows whether the datapoints of a gateway are all there, and commands them. No command is ever sent
 * again: one that went unanswered may still take effect.
 */
export function createGatewayController(
  line: DeviceLine,
  { change, drawId, requestDetail }: GatewayControllerPorts,
) {
  const { pk } = line;
  const check = createStore<GatewayCheck>('settled');
  const drafts = createGatewayDrafts();
  const writes = createGatewayWrites((key) => drafts.settle(key));
  let gateway = identityOf(line.device());
  let wasOnline = true;
  /** The conflict that led to the last check. The same conflict again leads to no other one. */
  let disputed: string | null = null;
  /** What the gateway told during the check. */
  const told = new Set<number>();
  let configuration: string | null = null;

  const refresh = createGatewayInventoryRefresh({
    requestDetail,
    getOwner: () => ({
      key: gateway,
      registrationOwner: gateway,
      pk,
      active: line.isWatched(),
      connected: line.isConnected(),
    }),
    requestState: ({ signal }) => line.ask(signal),
    onBegin() {
      told.clear();
      configuration = readConfiguration();
      check.publish('running');
    },
    onEnd(outcome) {
      const isKnown = outcome !== null && typeof outcome !== 'string';
      const before = epoch();
      if (isKnown) change(pk, (held) => reconcileGatewaySnapshot(held, outcome, told) ?? held);
      // The check found other datapoints: from now on the same conflict would be a new one.
      if (epoch() !== before) disputed = null;
      check.publish(isKnown ? 'settled' : (outcome ?? 'interrupted'));
    },
  });

  /** How often other datapoints were found; 0 before the first check. */
  function epoch(): number {
    const registration = line.device();
    return registration ? gatewayInventoryOf(registration).epoch : 0;
  }

  function readConfiguration(): string | null {
    const registration = line.device();
    return registration && gatewayConfigurationFingerprint(gatewayModelOf(registration));
  }

  function hear(registration: Registration, channels: ToldChannels): void {
    const isOther = identityOf(registration) !== gateway;
    gateway = identityOf(registration);
    if (isOther) {
      refresh.cancel();
      void refresh.refresh();
      return;
    }
    if (check.getSnapshot() === 'running') noteNews(channels);
    writes.hear(gatewayModelOf(registration));
    const { conflict } = gatewayInventoryOf(registration);
    const isDisputed = conflict !== null && conflict !== disputed;
    if (isDisputed) disputed = conflict;
    // A gateway that was away may have changed meanwhile.
    const isBack = isOnline(registration) && !wasOnline;
    wasOnline = isOnline(registration);
    if (isDisputed || isBack) void refresh.refresh();
  }

  /** Gets the results of reads too, without channels: only reports of the gateway can contradict a read. */
  function noteNews(channels: ToldChannels): void {
    channels.forEach((index) => told.add(index));
    const before = configuration;
    configuration = readConfiguration();
    if (channels.size > 0 && configuration !== before) refresh.changed();
  }

  /** False when it cannot be asked for now. What comes of it shows in `writes`. */
  function execute(identityKey: string, value: unknown, revision: number | null): boolean {
    const registration = line.device();
    // Commands come from the open dialog alone, and only for datapoints that were just checked.
    if (!registration || !line.isOpened() || !line.isReady('canUse')) return false;
    const { points, malformed, synchronized } = gatewayStateOf(registration, check.getSnapshot());
    const point = points.find((candidate) => modbusGatewayIdentityKey(candidate) === identityKey);
    if (point?.revision !== revision) return false;
    if (!line.isConnected()) {
      writes.end(identityKey, 'not_connected');
      return false;
    }
    const isReady = canControlModbusGatewayPoint(point, {
      deviceOnline: isOnline(registration),
      locked: isGatewayLocked(registration),
      pending: identityKey in writes.getSnapshot().operations,
    });
    if (malformed || !synchronized || !isReady) return false;
    const requestId = drawId();
    const intent = buildIntent(point, value, requestId);
    if (!intent) {
      writes.end(identityKey, 'invalid');
      return false;
    }
    drafts.send(identityKey);
    void run(point, requestId, intent);
    return true;
  }

  async function run(
    point: ModbusDatapoint,
    requestId: string,
    intent: ReturnType<typeof buildModbusGatewayIntent>,
  ): Promise<void> {
    const key = modbusGatewayIdentityKey(point);
    const signal = writes.begin(point, requestId);
    const answer = await line.command(() => ({ command: 'update_state', pk, ...intent }), {
      signal,
      patience: point.widget === 'pulse' ? PULSE_TIMEOUT : WRITE_TIMEOUT,
      pretend: () => ({
        ...('value' in intent.data && { value: intent.data.value }),
        write: { request_id: requestId, status: 'verified' },
      }),
    });
    if (signal.aborted || answer === 'sent') return;
    if (isVoid(answer)) writes.forget(key);
    else writes.end(key, answer);
    if (answer === 'device_silent') void refresh.refresh();
  }

  return {
    check: { getSnapshot: check.getSnapshot, subscribe: check.subscribe },
    writes: { getSnapshot: writes.getSnapshot, subscribe: writes.subscribe },
    drafts,
    subscribe: writes.subscribe,
    execute,
    /** Checks the datapoints. True when all of them are known. */
    syncState: refresh.refresh,
    isBusy: () => Object.keys(writes.getSnapshot().operations).length > 0,

    /** Runs while a card shows the gateway. Returns the function that ends it. */
    start(): Unsubscribe {
      const stop = line.follow({
        onNews: hear,
        onReplaced: () => writes.clear(),
        onRights: ({ canUse }) => canUse || writes.clear(),
        onConnection(isOpen) {
          if (isOpen) return;
          refresh.cancel();
          check.publish('interrupted');
          writes.giveUp();
        },
        onLeave: refresh.cancel,
        // Also while the gateway is offline: the check then says so.
        onOpened: () => void refresh.refresh(),
        catchUp(isNewCard) {
          // A list that scrolls makes its cards anew: that alone is no reason to check again.
          if (isNewCard && epoch() > 0 && check.getSnapshot() === 'settled') return;
          void refresh.refresh();
        },
      });
      return () => {
        stop();
        refresh.cancel();
      };
    },
  };
}

export type GatewayController = ReturnType<typeof createGatewayController>;

const identityOf = (registration: Registration | null) =>
  registration ? gatewayInventoryOwner(registration) : '';

/** Null when the datapoint does not take the value. */
function buildIntent(...command: Parameters<typeof buildModbusGatewayIntent>) {
  try {
    return buildModbusGatewayIntent(...command);
  } catch {
    return null;
  }
}
