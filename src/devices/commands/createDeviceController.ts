import type { LiveHome, ToldChannels } from '../../core/family/liveHome';
import { channelVersion } from '../../core/model/channelVersion';
import type { Channel, PlainRecord, Registration } from '../../core/model/types';
import type { PanelOwner } from '../../core/panel/types';
import { createStore, type Unsubscribe } from '../../core/shapes/store';
import type { OutgoingMessage } from '../../core/socket/protocol';
import type { SendOptions, UserWebSocketSendResult } from '../../core/socket/sending';
import type { UserWebsocket } from '../../core/socket/userWebsocket';
import { commandOwner, isDemoDevice } from '../deviceIdentity';
import type { FirmwarePolicy } from '../firmware/policy/createFirmwarePolicy';
import type { InteractionOwner } from '../interaction/interactionOwner';
import {
  type ChannelCommand,
  type ChannelCommandState,
  type ChannelOperation,
  type ChannelResult,
  HOME_UNREAD,
  isAcknowledged,
  NO_ACCESS,
  NOT_CONNECTED,
  readChannelCommands,
} from './channelCommand';
import { channelsInOrder } from './channels';
import { buildDeviceCommand, isRemote, isWcPulse } from './deviceCommandBuilder';
import {
  classifyDeviceSendResult,
  createDeviceCommandLifecycle,
  isDeviceCommandFailure,
} from './deviceCommandLifecycle';
import { isManagementCommand } from './managementCommands';

/** Milliseconds that a device has to show what it was told. */
const ACKNOWLEDGEMENT_TIMEOUT = 5000;
/** Milliseconds that a press waits for the home, which is being read, to confirm the rights. */
const RIGHTS_TIMEOUT = 5000;
/** Milliseconds that a demo device takes to answer. */
const DEMO_DELAY = 180;

const NOTHING_TOLD: ToldChannels = new Set();

export type SendChannelOptions = Pick<ChannelCommand, 'acknowledges'>;

export interface ChannelCommandOutcome extends Partial<ChannelCommandState> {
  ok: boolean;
  policyDenied?: true;
}

export interface DeviceControllerPorts {
  home: Pick<
    LiveHome,
    'getSnapshot' | 'confirmed' | 'device' | 'access' | 'follow' | 'takeReport' | 'doubt'
  >;
  send: (message: OutgoingMessage, options?: SendOptions) => Promise<UserWebSocketSendResult>;
  firmware: Pick<FirmwarePolicy, 'isBlocked' | 'subscribe'>;
  connection: {
    isOpen: () => boolean;
    subscribe: (listener: () => void) => Unsubscribe;
    isAnswering: UserWebsocket['isAnswering'];
  };
  /** The screen that shows the device. */
  owner: InteractionOwner;
  /** Runs something once the widget is on the screen. */
  whenShown: (run: () => void) => Unsubscribe;
  panelOwner: PanelOwner;
}

/**
 * The way of a command from a control to the device and back. A channel has one command at most;
 * only a live report shows that it took effect.
 */
export function createDeviceController(
  initial: Registration,
  { home, send, firmware, connection, owner, whenShown, panelOwner }: DeviceControllerPorts,
) {
  const { pk } = initial;
  const lifecycle = createDeviceCommandLifecycle<ChannelCommand>();
  /** As it was when the last news came: what changed since is told by comparing. */
  let registration = initial;
  let isMounted = false;
  /** Commands that have not left yet, since the home was being read when they were asked for. */
  const awaiting = new Set<number>();
  const store = createStore(readChannelCommands([]));

  function publish(): void {
    if (!isMounted) return;
    const results = lifecycle.resultEntries().map(([, result]) => result);
    const running = lifecycle
      .active()
      .map(({ id, key, payload, status }) => ({ id, key, payload, status }));
    store.publish(readChannelCommands([...results, ...running]));
  }

  const channelOf = (index: number) =>
    channelsInOrder(registration).find((channel) => channel.index === index);

  async function sendChannelData(
    index: number,
    patch: PlainRecord = {},
    { acknowledges }: SendChannelOptions = {},
  ): Promise<ChannelCommandOutcome> {
    const management = isManagementCommand(registration, patch);
    const { canUse, canEdit } = home.access(pk);
    if (!canUse || (management && !canEdit) || firmware.isBlocked(registration)) {
      return { ok: false, status: 'denied', reason: NO_ACCESS, policyDenied: true };
    }
    const channel = channelOf(index);
    if (!isMounted || !channel || !registration.device.is_online || !owner.getSnapshot()) {
      return { ok: false, status: 'failed' };
    }
    const built = buildDeviceCommand(registration, channel, patch);
    const pulse = isWcPulse(registration, index);
    const operation = lifecycle.begin(index, built.ok ? built.patch : patch, {
      asked: { ...patch },
      acknowledges,
      baselineVersion: channel.version,
      action: pulse || isRemote(registration),
      pulse,
      management,
    });
    if (!built.ok) {
      if (operation) end(operation, 'failed', { reason: built.reason });
      return { ok: false, status: 'failed', reason: built.reason };
    }
    if (!operation) return { ok: false, status: lifecycle.current(index)?.status };
    publish();
    if (isDemoDevice(registration)) return answerAsDemo(operation, channel);
    if (!home.getSnapshot().isConfirmed) {
      const refusal = await awaitRights(operation);
      if (refusal) return refusal;
    }
    // A whole record must not take back what changed while the press waited.
    const latest = buildDeviceCommand(registration, channelOf(index) ?? channel, patch);
    return dispatch(operation, index, latest.ok ? latest.data : built.data);
  }

  /** Null once the rights are confirmed. No press is lost to a home that is being read. */
  async function awaitRights(operation: ChannelOperation): Promise<ChannelCommandOutcome | null> {
    awaiting.add(operation.id);
    lifecycle.schedule(operation, RIGHTS_TIMEOUT, () => {
      end(operation, 'failed', { reason: HOME_UNREAD });
    });
    const isConfirmed = await home.confirmed(operation.controller.signal);
    awaiting.delete(operation.id);
    if (!lifecycle.isCurrent(operation)) return endedMeanwhile(operation);
    return isConfirmed ? null : end(operation, 'failed', { reason: NO_ACCESS });
  }

  /** Ends a command and shows how. */
  function end(...ending: Parameters<typeof lifecycle.complete>): ChannelCommandOutcome {
    const result = lifecycle.complete(...ending);
    publish();
    return outcomeOf(result);
  }

  function answerAsDemo(operation: ChannelOperation, channel: Channel): ChannelCommandOutcome {
    lifecycle.transition(operation, 'sent');
    publish();
    lifecycle.schedule(operation, DEMO_DELAY, ({ metadata, payload }) => {
      const data = { ...channel.data, ...(metadata.pulse ? { value: 0 } : payload) };
      const version = Number(channel.version ?? 0) + 1;
      home.takeReport({ pk, device: { channels: [{ ...channel, data, version }] } });
      end(operation, 'acknowledged', { transport: 'mock' });
    });
    return { ok: true, status: 'sent' };
  }

  async function dispatch(
    operation: ChannelOperation,
    index: number,
    data: PlainRecord,
  ): Promise<ChannelCommandOutcome> {
    const { pulse, baselineVersion } = operation.metadata;
    const began = performance.now();
    lifecycle.schedule(operation, ACKNOWLEDGEMENT_TIMEOUT, () => {
      void connection.isAnswering(pk, began).then((isAnswering) => {
        if (!lifecycle.isCurrent(operation)) return;
        const dispatched = operation.status === 'sent';
        const reason = isAnswering ? undefined : NOT_CONNECTED;
        // A pulse without a report may well have happened, but not without a connection.
        const ending = pulse && isAnswering ? 'unconfirmed' : 'timed_out';
        end(operation, ending, { dispatched, reason });
        requestState();
        if (isAnswering) home.doubt();
      });
    });
    const { signal } = operation.controller;
    const message = { command: 'update_state', pk, index, data } as const;
    const { status, ...ending } = await send(message, { signal, panelOwner }).then(
      classifyDeviceSendResult,
      () => ({ status: 'failed', transport: 'none', reason: 'exception' }) as const,
    );
    if (!lifecycle.isCurrent(operation)) return endedMeanwhile(operation);
    if (status !== 'sent') return end(operation, status, ending);
    if (pulse && channelVersion(baselineVersion) === null) {
      // Without a version no report could ever show the pulse.
      const outcome = end(operation, 'unconfirmed', { ...ending, dispatched: true });
      requestState();
      return outcome;
    }
    lifecycle.transition(operation, status);
    publish();
    return { ok: true, status, ...ending };
  }

  /** The answer is a report like any other, and a refusal nothing to act on. */
  function requestState(): void {
    if (isDemoDevice(registration)) return;
    send({ command: 'get_state', pk }, { panelOwner }).catch(() => undefined);
  }

  function endedMeanwhile({ id, key }: ChannelOperation): ChannelCommandOutcome {
    const result = lifecycle.result(key);
    const isShown = isMounted && result?.id === id && !isDeviceCommandFailure(result.status);
    return outcomeOf(isShown ? result : null);
  }

  /** Only a live report shows that a command took effect. */
  function takeNews(previous: Registration, told: ToldChannels): void {
    const before = new Map(channelsInOrder(previous).map((channel) => [channel.index, channel]));
    const settled = channelsInOrder(registration).filter((channel) => {
      const { index, data } = channel;
      const operation = lifecycle.current(index);
      if (!operation) return data !== before.get(index)?.data && clearFailure(index);
      return (
        told.has(index) &&
        isAcknowledged(registration, channel, operation) &&
        lifecycle.complete(operation, 'acknowledged', { transport: 'cloud' })
      );
    });
    if (settled.length > 0) publish();
  }

  function clearFailure(index: number): boolean {
    return isDeviceCommandFailure(lifecycle.result(index)?.status) && lifecycle.clearResult(index);
  }

  /** What failed for want of a connection says nothing any more once there is one. */
  function forgetDisconnection(): void {
    if (!connection.isOpen()) return;
    const results = lifecycle.resultEntries().filter(([, { reason }]) => reason === NOT_CONNECTED);
    results.forEach(([key]) => lifecycle.clearResult(key));
    if (results.length > 0) publish();
  }

  /** Ends commands that may not go on, and forgets their outcomes with them. */
  function drop(isVoid: (command: ChannelCommand) => boolean, reason: string): void {
    lifecycle
      .active()
      .filter(({ metadata }) => isVoid(metadata))
      .forEach((operation) => lifecycle.cancel(operation, reason));
    const results = lifecycle
      .resultEntries()
      .filter(([, result]) => isVoid(result.metadata) && result.reason !== NO_ACCESS);
    results.forEach(([key]) => lifecycle.clearResult(key));
    if (results.length > 0) publish();
  }

  function dropWithoutRights(): void {
    // While the home is read nobody has lost a right.
    if (!home.getSnapshot().isConfirmed) return;
    const { canUse, canEdit } = home.access(pk);
    if (canUse && canEdit) return;
    const isVoid = ({ management }: ChannelCommand) => !canUse || management;
    // Who pressed while the rights were read is told that there are none.
    lifecycle
      .active()
      .filter(({ id, metadata }) => awaiting.has(id) && isVoid(metadata))
      .forEach((operation) => end(operation, 'failed', { reason: NO_ACCESS }));
    drop(isVoid, 'access-denied');
  }

  function dropWhenBlocked(): void {
    if (firmware.isBlocked(registration)) drop(() => true, 'firmware-required');
  }

  /** False when there is no failure to repeat. */
  async function retryChannelData(index: number): Promise<ChannelCommandOutcome | false> {
    const result = lifecycle.result(index);
    if (!result || !isDeviceCommandFailure(result.status)) return false;
    const { asked, acknowledges } = result.metadata;
    return sendChannelData(index, asked, { acknowledges });
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    sendChannelData,
    retryChannelData,

    isBusy: () => lifecycle.active().length > 0,

    /** Runs while the widget is shown. Returns the function that ends it. */
    start(): Unsubscribe {
      isMounted = true;
      let isConnected = connection.isOpen();
      let isInFront = owner.getSnapshot();
      hear(NOTHING_TOLD);
      if (lifecycle.resultEntries().length > 0) publish();
      dropWhenBlocked();
      forgetDisconnection();
      const stops = [
        isInFront ? whenShown(requestState) : () => undefined,
        home.follow(pk, hear),
        firmware.subscribe(pk, dropWhenBlocked),
        connection.subscribe(() => {
          const wasConnected = isConnected;
          isConnected = connection.isOpen();
          forgetDisconnection();
          if (isConnected && !wasConnected && isInFront) requestState();
        }),
        owner.subscribe(() => {
          const wasInFront = isInFront;
          isInFront = owner.getSnapshot();
          if (!isInFront && lifecycle.cancelAll('owner-inactive').length) publish();
          if (isInFront && !wasInFront) requestState();
        }),
      ];
      return () => {
        isMounted = false;
        stops.forEach((stop) => stop());
      };
    },
  };

  function hear(told: ToldChannels): void {
    const previous = registration;
    registration = home.device(pk) ?? previous;
    // What was said to another device, or to this one behind another bridge, is void.
    if (commandOwner(registration) !== commandOwner(previous))
      drop(() => true, 'transport-changed');
    else takeNews(previous, told);
    dropWithoutRights();
  }
}

export type DeviceController = ReturnType<typeof createDeviceController>;

/** Ended as wished, or at least sent on its way. */
function outcomeOf(result: ChannelResult | null): ChannelCommandOutcome {
  if (!result) return { ok: false, status: 'cancelled' };
  const { metadata: _, ...state } = result;
  const isSent = result.status === 'unconfirmed' && result.dispatched === true;
  return { ok: result.status === 'acknowledged' || isSent, ...state };
}
