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
  wishOf,
} from './channelCommand';
import { channelsInOrder, type IndexedChannel } from './channels';
import type { DeviceLine } from './createDeviceLine';
import {
  buildDeviceCommand,
  deviceCommandFeedbackMatches,
  isOfLevels,
  isRemote,
  isWcPulse,
  slotKey,
  stopsMovement,
} from './deviceCommandBuilder';
import { createDeviceCommandLifecycle, isDeviceCommandFailure } from './deviceCommandLifecycle';
import { isVoid, type LineAnswer } from './lineAnswer';
import { isManagementCommand } from './managementCommands';

/** Milliseconds that a device has to show what it was told. */
const ACKNOWLEDGEMENT_TIMEOUT = 5000;

export type SendChannelOptions = Pick<ChannelCommand, 'acknowledges'>;

/**
 * Commands the channels of a device. A channel has one command at most; only a live report shows that
 * it took effect. What is pressed meanwhile waits for the answer or is refused, except for a stop.
 */
export function createDeviceController(line: DeviceLine) {
  const { pk } = line;
  const lifecycle = createDeviceCommandLifecycle<ChannelCommand>();
  /** The device as it was when the last news came: comparing tells what the next ones change. */
  let registration = line.device();
  const store = createStore(readChannelCommands([]));

  function publish(): void {
    const results = lifecycle.resultEntries().map(([, result]) => result);
    const states = [...results, ...lifecycle.active()];
    store.publish(
      readChannelCommands(states.map((state) => ({ ...state, payload: wishOf(state) }))),
    );
  }

  /** False when it cannot be asked for now. How it goes shows in the snapshot. */
  function sendChannelData(
    index: number,
    patch: PlainRecord = {},
    options: SendChannelOptions = {},
  ): boolean {
    const channel = channelOf(registration, index);
    if (!registration || !channel) return false;
    const management = isManagementCommand(registration, patch);
    if (!line.isReady(management ? 'canEdit' : 'canUse')) return false;
    const running = lifecycle.running(index);
    if (!running) return begin(registration, channel, patch, options);
    const { action, asked, left, next } = running.metadata;
    if (stopsMovement(registration, channel, patch)) {
      drop(running);
      return begin(registration, channel, patch, options);
    }
    if (action || !isOfLevels(registration, patch)) return false;
    if (!left) {
      // One command will do for both.
      drop(running);
      return begin(registration, channel, { ...asked, ...patch }, options);
    }
    lifecycle.note(running, { next: { ...next, ...patch } });
    publish();
    return true;
  }

  function begin(
    current: Registration,
    channel: IndexedChannel,
    asked: PlainRecord,
    { acknowledges }: SendChannelOptions,
  ): boolean {
    const { index } = channel;
    const built = buildDeviceCommand(current, channel, asked);
    const pulse = isWcPulse(current, index);
    const operation = lifecycle.begin(index, built.ok ? built.patch : asked, {
      asked: { ...asked },
      acknowledges,
      action: pulse || isRemote(current),
      pulse,
      management: isManagementCommand(current, asked),
    });
    if (!operation) return false;
    if (!built.ok) lifecycle.complete(operation, 'failed', { reason: built.reason });
    publish();
    if (built.ok) void run(operation, index, built.data);
    return built.ok;
  }

  /** Sends the last wish now, whatever became of the command before it. */
  function hurry(operation: ChannelOperation): void {
    const { asked, left, next } = operation.metadata;
    const channel = channelOf(registration, operation.key);
    if (!left || !next || !registration || !channel) return;
    drop(operation);
    begin(registration, channel, { ...asked, ...next }, {});
  }

  function drop(operation: ChannelOperation): void {
    lifecycle.complete(operation, 'cancelled');
    lifecycle.clearResult(operation.key);
  }

  async function run(operation: ChannelOperation, index: number, data: PlainRecord) {
    const { asked, action, pulse, management } = operation.metadata;
    // Without a version no report could ever show the pulse.
    const isBlind = pulse && channelVersion(channelOf(registration, index)?.version) === null;
    const answer = await line.command(
      () => {
        const channel = channelOf(registration, index);
        lifecycle.note(operation, { left: channel });
        // A whole record must not take back what changed while the press waited.
        const latest = registration && channel && buildDeviceCommand(registration, channel, asked);
        return { command: 'update_state', pk, index, data: latest?.ok ? latest.data : data };
      },
      {
        signal: operation.controller.signal,
        patience: isBlind ? undefined : ACKNOWLEDGEMENT_TIMEOUT,
        right: management ? 'canEdit' : 'canUse',
        pretend: () => (pulse ? { value: 0 } : operation.payload),
        // Of all plain commands only the learning of a key takes a while.
        pretendLater: management && action ? () => ({ [slotKey(asked['channel'])]: 1 }) : undefined,
      },
    );
    if (!lifecycle.latest(operation)) return;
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
    const reported = (key: string) => {
      const channel = channelOf(current, key);
      return channel && told.has(channel.index) ? channel : null;
    };
    forget((result) => {
      if (!isFailed(result) && result.status !== 'unconfirmed') return false;
      const { key, metadata } = result;
      const channel = reported(key);
      // A reading of the home may have told already what the device reports only now.
      const hasObeyed =
        channel && isNews(metadata.left, channel) && isAcknowledged(current, channel, result);
      return isBack || hasObeyed || isNews(channelOf(before, key), channelOf(current, key));
    });
    const obeyed = lifecycle.active().filter((operation) => {
      const channel = reported(operation.key);
      return channel && isAcknowledged(current, channel, operation);
    });
    obeyed.forEach((operation) => lifecycle.complete(operation, 'acknowledged'));
    obeyed.forEach(sendNext);
    if (obeyed.length > 0) publish();
  }

  /** Sends what was asked for meanwhile, unless the device has come to that already. */
  function sendNext({ key, metadata: { next } }: ChannelOperation): void {
    const channel = channelOf(registration, key);
    if (!next || !registration || !channel) return;
    if (!deviceCommandFeedbackMatches(registration, channel, next)) {
      sendChannelData(channel.index, next);
    }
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
      const { asked, next, acknowledges } = result.metadata;
      return sendChannelData(index, { ...asked, ...next }, { acknowledges });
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
        onLeave() {
          // The app may sleep when the answer comes that the last wish waits for.
          lifecycle.active().forEach(hurry);
          // What has not left yet is dropped: nothing may switch behind the person's back.
          if (lifecycle.cancelAll('owner-inactive').length > 0) publish();
        },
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
