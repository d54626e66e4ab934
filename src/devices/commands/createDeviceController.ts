import { deviceControlAccess } from '../../core/model/access';
import { channelVersion } from '../../core/model/channelVersion';
import { channelReportReceipt, mergeChannelData } from '../../core/model/merge';
import type { Channel, PlainRecord, Registration } from '../../core/model/types';
import type { PanelOwner } from '../../core/panel/types';
import { createStore, type Unsubscribe } from '../../core/shapes/store';
import type { OutgoingMessage } from '../../core/socket/protocol';
import type { SendOptions, UserWebSocketSendResult } from '../../core/socket/sending';
import type { UserWebsocket } from '../../core/socket/userWebsocket';
import { isAccessSettled } from '../deviceAccess';
import { commandOwner, isDemoDevice } from '../deviceIdentity';
import type { FirmwarePolicy } from '../firmware/policy/createFirmwarePolicy';
import type { InteractionOwner } from '../interaction/interactionOwner';
import {
  type ChannelCommand,
  type ChannelCommands,
  type ChannelCommandState,
  type ChannelOperation,
  type ChannelResult,
  isAcknowledged,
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
/** Milliseconds that a demo device takes to answer. */
const DEMO_DELAY = 180;

export type SendChannelOptions = Pick<ChannelCommand, 'acknowledges'>;

export interface ChannelCommandOutcome extends Partial<ChannelCommandState> {
  ok: boolean;
  policyDenied?: true;
}

export interface DeviceControllerState extends ChannelCommands {
  /** A demo device has no reports: its state lives here. */
  readonly demoChannels: readonly Channel[] | null;
}

export interface DeviceControllerPorts {
  send: (message: OutgoingMessage, options?: SendOptions) => Promise<UserWebSocketSendResult>;
  firmware: Pick<FirmwarePolicy, 'isBlocked' | 'subscribe'>;
  connection: {
    isOpen: () => boolean;
    subscribe: (listener: () => void) => Unsubscribe;
    isAnswering: UserWebsocket['isAnswering'];
  };
  /** The screen that shows the device. */
  owner: InteractionOwner;
  panelOwner: PanelOwner;
  /** A press came while the home loads anew, when nothing may be sent. */
  onTooEarly: () => void;
}

/**
 * The way of a command from a control to the device and back. A channel has one command at most;
 * only a live report shows that it took effect.
 */
export function createDeviceController(
  initial: Registration,
  { send, firmware, connection, owner, panelOwner, onTooEarly }: DeviceControllerPorts,
) {
  const lifecycle = createDeviceCommandLifecycle<ChannelCommand>();
  let registration = initial;
  let demoChannels = demoCopy(initial);
  let isMounted = false;
  const store = createStore<DeviceControllerState>({ ...readChannelCommands([]), demoChannels });

  function publish(): void {
    if (!isMounted) return;
    const results = lifecycle.resultEntries().map(([, result]) => result);
    const running = lifecycle
      .active()
      .map(({ id, key, payload, status }) => ({ id, key, payload, status }));
    store.publish({ ...readChannelCommands([...results, ...running]), demoChannels });
  }

  async function sendChannelData(
    index: number,
    patch: PlainRecord = {},
    { acknowledges }: SendChannelOptions = {},
  ): Promise<ChannelCommandOutcome> {
    const management = isManagementCommand(registration, patch);
    const { canUse, canEdit } = deviceControlAccess(registration);
    if (!canUse || (management && !canEdit) || firmware.isBlocked(registration)) {
      if (!isAccessSettled(registration)) onTooEarly();
      return { ok: false, status: 'denied', reason: 'access', policyDenied: true };
    }
    const channels = demoChannels ?? channelsInOrder(registration);
    const channel = channels.find((candidate) => candidate.index === index);
    if (!isMounted || !channel || !registration.device.is_online || !owner.getSnapshot()) {
      return { ok: false, status: 'failed' };
    }
    const built = buildDeviceCommand(registration, channel, patch);
    const pulse = isWcPulse(registration, index);
    const operation = lifecycle.begin(index, built.ok ? built.patch : patch, {
      asked: { ...patch },
      acknowledges,
      baselineReceipt: channelReportReceipt(channel),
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
    return isDemoDevice(registration)
      ? answerAsDemo(operation, index)
      : dispatch(operation, index, built.data);
  }

  /** Ends a command and shows how. */
  function end(...ending: Parameters<typeof lifecycle.complete>): ChannelCommandOutcome {
    const result = lifecycle.complete(...ending);
    publish();
    return outcomeOf(result);
  }

  function answerAsDemo(operation: ChannelOperation, index: number): ChannelCommandOutcome {
    lifecycle.transition(operation, 'sent');
    publish();
    lifecycle.schedule(operation, DEMO_DELAY, ({ metadata, payload }) => {
      const patch = metadata.pulse ? { value: 0 } : payload;
      demoChannels = (demoChannels ?? []).map((channel) =>
        channel.index === index ? mergeChannelData(channel, patch) : channel,
      );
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
      void connection.isAnswering(registration.pk, began).then((isAnswering) => {
        if (!lifecycle.isCurrent(operation)) return;
        const dispatched = operation.status === 'sent';
        const reason = isAnswering ? undefined : NOT_CONNECTED;
        end(operation, pulse ? 'unconfirmed' : 'timed_out', { dispatched, reason });
        requestState();
      });
    });
    const { signal } = operation.controller;
    const message = { command: 'update_state', pk: registration.pk, index, data } as const;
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

  /** The answer is a report like any other. */
  function requestState(): void {
    send({ command: 'get_state', pk: registration.pk }, { panelOwner }).catch(() => undefined);
  }

  function endedMeanwhile({ id, key }: ChannelOperation): ChannelCommandOutcome {
    const result = lifecycle.result(key);
    const isShown = isMounted && result?.id === id && !isDeviceCommandFailure(result.status);
    return outcomeOf(isShown ? result : null);
  }

  /** Another device stands behind the registration: what was said to the old one is void. */
  function changeOwner(): void {
    drop(() => true, 'transport-changed');
    if (!demoChannels && !isDemoDevice(registration)) return;
    demoChannels = demoCopy(registration);
    publish();
  }

  function takeReports(previous: Registration): void {
    const before = new Map(channelsInOrder(previous).map((channel) => [channel.index, channel]));
    const settled = channelsInOrder(registration).filter((channel) => {
      const operation = lifecycle.current(channel.index);
      if (!operation) {
        return !isSameData(channel, before.get(channel.index)) && clearFailure(channel.index);
      }
      return (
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
    const results = lifecycle.resultEntries().filter(([, { metadata }]) => isVoid(metadata));
    results.forEach(([key]) => lifecycle.clearResult(key));
    if (results.length > 0) publish();
  }

  function dropWithoutRights(): void {
    // While the home loads nobody has lost a right.
    if (!isAccessSettled(registration)) return;
    const { canUse, canEdit } = deviceControlAccess(registration);
    if (!canUse || !canEdit) drop(({ management }) => !canUse || management, 'access-denied');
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

    /** Takes the live copy of the registration, whenever it changes. */
    follow(next: Registration): void {
      const previous = registration;
      registration = next;
      if (commandOwner(next) !== commandOwner(previous)) changeOwner();
      else if (next.device.channels !== previous.device.channels) takeReports(previous);
      dropWithoutRights();
    },

    /** Runs while the widget is shown. Returns the function that ends it. */
    start(): () => void {
      isMounted = true;
      if (lifecycle.resultEntries().length > 0) publish();
      dropWhenBlocked();
      dropWithoutRights();
      forgetDisconnection();
      const stops = [
        connection.subscribe(forgetDisconnection),
        firmware.subscribe(registration.pk, dropWhenBlocked),
        owner.subscribe(() => {
          if (!owner.getSnapshot() && lifecycle.cancelAll('owner-inactive').length) publish();
        }),
      ];
      return () => {
        isMounted = false;
        stops.forEach((stop) => stop());
      };
    },
  };
}

export type DeviceController = ReturnType<typeof createDeviceController>;

/** Ended as wished, or at least sent on its way. */
function outcomeOf(result: ChannelResult | null): ChannelCommandOutcome {
  if (!result) return { ok: false, status: 'cancelled' };
  const { metadata: _, ...state } = result;
  const isSent = result.status === 'unconfirmed' && result.dispatched === true;
  return { ok: result.status === 'acknowledged' || isSent, ...state };
}

function demoCopy(registration: Registration): readonly Channel[] | null {
  return isDemoDevice(registration) ? channelsInOrder(registration) : null;
}

function isSameData(channel: Channel, previous: Channel | undefined): boolean {
  return channel === previous || JSON.stringify(channel.data) === JSON.stringify(previous?.data);
}
