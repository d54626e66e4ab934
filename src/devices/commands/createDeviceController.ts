import type { ToldChannels } from '../../core/family/heldDevice';
import { channelVersion } from '../../core/model/channelVersion';
import type { Channel, PlainRecord, Registration } from '../../core/model/types';
import { createStore, type Unsubscribe } from '../../core/shapes/store';
import {
  type ChannelCommand,
  type ChannelOperation,
  type ChannelResult,
  isAcknowledged,
  isNewerVersion,
  readChannelCommands,
} from './channelCommand';
import { channelsInOrder } from './channels';
import type { DeviceLine } from './createDeviceLine';
import { buildDeviceCommand, isRemote, isWcPulse } from './deviceCommandBuilder';
import { createDeviceCommandLifecycle, isDeviceCommandFailure } from './deviceCommandLifecycle';
import { isVoid, type LineAnswer } from './lineAnswer';
import { isManagementCommand } from './managementCommands';

/** Milliseconds that a device has to show what it was told. */
const ACKNOWLEDGEMENT_TIMEOUT = 5000;

export type SendChannelOptions = Pick<ChannelCommand, 'acknowledges'>;

/**
 * Commands the channels of a device. A channel has one command at most; only a live report shows that
 * it took effect.
 */
export function createDeviceController(line: DeviceLine) {
  const { pk } = line;
  const lifecycle = createDeviceCommandLifecycle<ChannelCommand>();
  /** The device as it was when the last news came: comparing tells what the next ones change. */
  let registration = line.device();
  const store = createStore(readChannelCommands([]));

  function publish(): void {
    const results = lifecycle.resultEntries().map(([, result]) => result);
    const running = lifecycle
      .active()
      .map(({ id, key, payload, status }) => ({ id, key, payload, status }));
    store.publish(readChannelCommands([...results, ...running]));
  }

  /** False when it cannot be asked for now. How it goes shows in the snapshot. */
  function sendChannelData(
    index: number,
    patch: PlainRecord = {},
    { acknowledges }: SendChannelOptions = {},
  ): boolean {
    const channel = channelOf(registration, index);
    if (!registration || !channel) return false;
    const management = isManagementCommand(registration, patch);
    if (!line.isReady(management ? 'canEdit' : 'canUse')) return false;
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
    if (!operation) return false;
    if (!built.ok) lifecycle.complete(operation, 'failed', { reason: built.reason });
    publish();
    if (built.ok) void run(operation, index, built.data);
    return built.ok;
  }

  async function run(operation: ChannelOperation, index: number, data: PlainRecord) {
    const { asked, pulse, management, baselineVersion } = operation.metadata;
    // Without a version no report could ever show the pulse.
    const isBlind = pulse && channelVersion(baselineVersion) === null;
    const answer = await line.command(
      () => {
        // A whole record must not take back what changed while the press waited.
        const channel = channelOf(registration, index);
        const latest = registration && channel && buildDeviceCommand(registration, channel, asked);
        return { command: 'update_state', pk, index, data: latest?.ok ? latest.data : data };
      },
      {
        signal: operation.controller.signal,
        patience: isBlind ? undefined : ACKNOWLEDGEMENT_TIMEOUT,
        right: management ? 'canEdit' : 'canUse',
        pretend: () => (pulse ? { value: 0 } : operation.payload),
      },
    );
    if (!lifecycle.isCurrent(operation)) return;
    settle(operation, answer);
    publish();
  }

  function settle(operation: ChannelOperation, answer: LineAnswer): void {
    const isSilent = answer === 'sent' || answer === 'device_silent';
    if (isSilent && operation.metadata.pulse) {
      // The device may have given the pulse without reporting it.
      lifecycle.complete(operation, 'unconfirmed', { dispatched: true });
    } else {
      lifecycle.complete(operation, isSilent ? 'timed_out' : 'failed', { reason: answer });
    }
    if (isVoid(answer)) lifecycle.clearResult(operation.key);
    if (isSilent) void line.ask();
  }

  /** Only a live report shows that a command took effect. */
  function takeNews(current: Registration, told: ToldChannels): void {
    const before = registration;
    registration = current;
    const isBack = Boolean(current.device.is_online) && !before?.device.is_online;
    forget((result) => {
      const [held, channel] = [channelOf(before, result.key), channelOf(current, result.key)];
      return isFailed(result) && (isBack || isNews(held, channel));
    });
    const obeyed = lifecycle.active().filter((operation) => {
      const channel = channelOf(current, operation.key);
      const isTold = channel !== undefined && told.has(channel.index);
      return (
        isTold &&
        isAcknowledged(current, channel, operation) &&
        lifecycle.complete(operation, 'acknowledged')
      );
    });
    if (obeyed.length > 0) publish();
  }

  /** Drops the outcomes of ended commands that say nothing true any more. */
  function forget(isOver: (result: ChannelResult) => boolean): void {
    const results = lifecycle.resultEntries().filter(([, result]) => isOver(result));
    results.forEach(([key]) => lifecycle.clearResult(key));
    if (results.length > 0) publish();
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    sendChannelData,

    /** False when there is no failure to repeat. */
    retryChannelData(this: void, index: number): boolean {
      const result = lifecycle.result(index);
      if (!result || !isDeviceCommandFailure(result.status)) return false;
      const { asked, acknowledges } = result.metadata;
      return sendChannelData(index, asked, { acknowledges });
    },

    isBusy: () => lifecycle.active().length > 0,

    /** Runs while the widget is shown. Returns the function that ends it. */
    start(): Unsubscribe {
      // There may have been a new connection while nobody looked.
      if (line.isConnected()) forget(({ reason }) => isUnconnected(reason));
      return line.follow({
        onNews: takeNews,
        onReplaced() {
          lifecycle.cancelAll();
          forget(() => true);
        },
        onRights: ({ canUse, canEdit }) =>
          forget(({ metadata }) => !canUse || (metadata.management && !canEdit)),
        onConnection: (isOpen) => isOpen && forget(isFailed),
        // A press that still waits is dropped when the person leaves: nothing may switch behind their back.
        onLeave: () => lifecycle.cancelAll('owner-inactive').length > 0 && publish(),
      });
    },
  };
}

export type DeviceController = ReturnType<typeof createDeviceController>;

const isFailed = ({ status }: ChannelResult) => isDeviceCommandFailure(status);
const isUnconnected = (reason?: string) => reason === 'not_connected' || reason === 'line_dead';

/** A command that changed no value raised the version all the same: the device obeyed after all. */
const isNews = (held?: Channel, channel?: Channel): boolean =>
  channel?.data !== held?.data || isNewerVersion(channel?.version, held?.version);

const channelOf = (registration: Registration | null, index: number | string) =>
  registration
    ? channelsInOrder(registration).find((channel) => channel.index === Number(index))
    : undefined;
