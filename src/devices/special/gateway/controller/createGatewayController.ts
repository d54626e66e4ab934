import type { LiveHome, ToldChannels } from '../../../../core/family/liveHome';
import type { Registration } from '../../../../core/model/types';
import type { PanelOwner } from '../../../../core/panel/types';
import { createStore, type Unsubscribe } from '../../../../core/shapes/store';
import type { OutgoingMessage } from '../../../../core/socket/protocol';
import type { SendOptions, UserWebSocketSendResult } from '../../../../core/socket/sending';
import type { FirmwarePolicy } from '../../../firmware/policy/createFirmwarePolicy';
import type { InteractionOwner } from '../../../interaction/interactionOwner';
import { buildModbusGatewayIntent } from '../model/command';
import { canControlModbusGatewayPoint } from '../model/control';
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
/** Milliseconds that a command waits for the home, which is being read, to confirm the rights. */
const RIGHTS_TIMEOUT = 5_000;

const NOTHING_TOLD: ToldChannels = new Set();

export interface GatewayControllerPorts extends Pick<
  GatewayInventoryRefreshPorts,
  'requestDetail'
> {
  home: Pick<LiveHome, 'device' | 'access' | 'getSnapshot' | 'confirmed' | 'follow' | 'change'>;
  send: (message: OutgoingMessage, options?: SendOptions) => Promise<UserWebSocketSendResult>;
  firmware: Pick<FirmwarePolicy, 'isBlocked' | 'subscribe'>;
  connection: {
    isOpen: () => boolean;
    subscribe: (listener: () => void) => Unsubscribe;
  };
  /** The screen that shows the gateway. */
  owner: InteractionOwner;
  capturePanelOwner: () => PanelOwner;
  /** A new random UUID. */
  drawId: () => string;
}

/**
 * Knows whether the datapoints of a gateway are all there, and commands them. No command is ever sent
 * again: one that went unanswered may still take effect.
 */
export function createGatewayController(
  { pk }: Pick<Registration, 'pk'>,
  {
    home,
    send,
    firmware,
    connection,
    owner,
    capturePanelOwner,
    drawId,
    requestDetail,
  }: GatewayControllerPorts,
) {
  const check = createStore<GatewayCheck>('settled');
  const drafts = createGatewayDrafts();
  const writes = createGatewayWrites((key) => drafts.settle(key));
  let isStarted = false;
  let isOpen = false;
  let isConnected = connection.isOpen();
  let gateway = ownerOf(home.device(pk));
  let wasOnline = true;
  /** What called for the last check. While that fails, more of the same calls for no other. */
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
      active: isStarted && home.device(pk) !== null && owner.getSnapshot(),
      connected: connection.isOpen(),
    }),
    async requestState({ signal }) {
      const { type } = await send(
        { command: 'get_state', pk },
        { signal, panelOwner: capturePanelOwner() },
      );
      return type === 'WS' || type === 'Mock';
    },
    onBegin() {
      told.clear();
      configuration = readConfiguration();
      check.publish('running');
    },
    onEnd(outcome) {
      const isKnown = outcome !== null && typeof outcome !== 'string';
      if (isKnown) {
        disputed = null;
        home.change(pk, (held) => reconcileGatewaySnapshot(held, outcome, told) ?? held);
      }
      check.publish(isKnown ? 'settled' : (outcome ?? 'interrupted'));
    },
  });

  function readConfiguration(): string | null {
    const registration = home.device(pk);
    return registration && gatewayConfigurationFingerprint(gatewayModelOf(registration));
  }

  function hear(channels: ToldChannels): void {
    const registration = home.device(pk);
    const isOther = ownerOf(registration) !== gateway;
    // While the home is read nobody has lost a right.
    const isLocked = home.getSnapshot().isConfirmed && !home.access(pk).canUse;
    if (!registration || isOther || isLocked) writes.clear();
    if (!registration) return;
    if (isOther) {
      gateway = ownerOf(registration);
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

  /** Only what the gateway itself tells can contradict a read; the reads are heard here as well. */
  function noteNews(channels: ToldChannels): void {
    channels.forEach((index) => told.add(index));
    const before = configuration;
    configuration = readConfiguration();
    if (channels.size > 0 && configuration !== before) refresh.changed();
  }

  /** True when the command left for the gateway. What came of it shows in `writes`. */
  async function execute(
    identityKey: string,
    value: unknown,
    revision: number | null,
  ): Promise<boolean> {
    const registration = home.device(pk);
    const mayUse = isOpen && owner.getSnapshot() && home.access(pk).canUse;
    if (!registration || !mayUse || firmware.isBlocked(registration)) return false;
    const { points, malformed, synchronized } = gatewayStateOf(registration, check.getSnapshot());
    const point = points.find((candidate) => modbusGatewayIdentityKey(candidate) === identityKey);
    if (point?.revision !== revision) return false;
    if (!connection.isOpen()) {
      writes.end(identityKey, 'connection');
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
    const signal = writes.begin(point, requestId);
    if (!(await hasRights(identityKey, signal))) return false;
    writes.expectWithin(
      identityKey,
      point.widget === 'pulse' ? PULSE_TIMEOUT : WRITE_TIMEOUT,
      () => {
        writes.end(identityKey, 'timeout');
        void refresh.refresh();
      },
    );
    const message = { command: 'update_state', pk, ...intent } as const;
    const result = await send(message, { signal, panelOwner: capturePanelOwner() }).catch(
      () => null,
    );
    if (signal.aborted) return false;
    if (result?.type === 'WS') return true;
    writes.end(identityKey, 'connection');
    return false;
  }

  /** Nothing is sent before a home that is being read has confirmed the rights. */
  async function hasRights(identityKey: string, signal: AbortSignal): Promise<boolean> {
    if (home.getSnapshot().isConfirmed) return true;
    const giveUp = () => writes.end(identityKey, 'connection');
    writes.expectWithin(identityKey, RIGHTS_TIMEOUT, giveUp);
    const isConfirmed = await home.confirmed(signal);
    if (signal.aborted) return false;
    if (!isConfirmed) giveUp();
    return isConfirmed;
  }

  function dropWhenBlocked(): void {
    const registration = home.device(pk);
    if (registration && firmware.isBlocked(registration)) writes.clear();
  }

  function followConnection(): void {
    const wasConnected = isConnected;
    isConnected = connection.isOpen();
    if (isConnected === wasConnected) return;
    if (isConnected) {
      void refresh.refresh();
      return;
    }
    refresh.cancel();
    check.publish('interrupted');
    writes.giveUp();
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

    /** Commands come from the open dialog alone, and only for datapoints that were just checked. */
    setOpen(next: boolean): void {
      if (next && !isOpen) void refresh.refresh();
      isOpen = next;
    },

    /** Runs while a card shows the gateway. Returns the function that ends it. */
    start(): Unsubscribe {
      isStarted = true;
      followConnection();
      hear(NOTHING_TOLD);
      dropWhenBlocked();
      const registration = home.device(pk);
      const isChecked = registration && gatewayInventoryOf(registration).epoch > 0;
      // A list that scrolls makes its cards anew: that alone is no reason to check again.
      if (!isChecked || check.getSnapshot() !== 'settled') void refresh.refresh();
      let isInFront = owner.getSnapshot();
      const stops = [
        home.follow(pk, hear),
        firmware.subscribe(pk, dropWhenBlocked),
        connection.subscribe(followConnection),
        owner.subscribe(() => {
          if (owner.getSnapshot() === isInFront) return;
          isInFront = !isInFront;
          if (isInFront) void refresh.refresh();
          else refresh.cancel();
        }),
      ];
      return () => {
        isStarted = false;
        stops.forEach((stop) => stop());
        refresh.cancel();
      };
    },
  };
}

export type GatewayController = ReturnType<typeof createGatewayController>;

const ownerOf = (registration: Registration | null) =>
  registration ? gatewayInventoryOwner(registration) : '';

/** Null when the datapoint does not take the value. */
function buildIntent(...command: Parameters<typeof buildModbusGatewayIntent>) {
  try {
    return buildModbusGatewayIntent(...command);
  } catch {
    return null;
  }
}
