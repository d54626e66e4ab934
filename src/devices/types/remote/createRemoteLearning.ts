import type { Channel, PlainRecord, Registration } from '../../../core/model/types';
import { createStore, type Unsubscribe } from '../../../core/shapes/store';
import { isNewerVersion } from '../../commands/channelCommand';
import { channelsInOrder } from '../../commands/channels';
import type { DeviceLine } from '../../commands/createDeviceLine';
import { slotKey } from '../../commands/deviceCommandBuilder';
import { readFlag, readNumber } from '../../tiles/deviceMetric';

/** Milliseconds for which a device listens, from the moment in which it says that it does. */
const PATIENCE = 30_000;

export interface RemoteLearning {
  /** Where the code of the other remote shall go. */
  readonly slot: number;
  readonly phase: 'listening' | 'learned' | 'unheard';
}

/**
 * Follows a device that learns a key of another remote. It repeats the command at once, and reports
 * once more when the code has come; that none came it never says.
 */
export function createRemoteLearning(line: DeviceLine) {
  const store = createStore<RemoteLearning | null>(null);
  /** The slot that the last command was for, and the channel as it was told last. */
  let asked: { slot: number; last: Channel | undefined } | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function tell(phase: RemoteLearning['phase']): void {
    if (!asked) return;
    store.publish({ slot: asked.slot, phase });
    clearTimeout(timer);
    if (phase === 'listening') timer = setTimeout(() => tell('unheard'), PATIENCE);
    // A phone that slept hears only afterwards that the code came.
    if (phase === 'learned') asked = null;
  }

  function hear(channel: Channel | undefined): void {
    if (!asked || !channel || !isNewerVersion(channel.version, asked.last?.version)) return;
    const { slot, last } = asked;
    const phase = store.getSnapshot()?.phase;
    if (!isFor(slot, channel.data)) {
      // Somebody pressed another key meanwhile.
      if (phase === 'listening') forget();
      return;
    }
    asked = { slot, last: channel };
    const [had, has] = [last, channel].map((told) => readFlag(told?.data[slotKey(slot)]));
    if (has && !had) return tell('learned');
    // A report in which something else changed, such as the temperature of the room, says nothing.
    if (last && isFor(slot, last.data) && !isRepeated(last.data, channel.data)) return;
    // A key that had a code keeps it until the new one comes: then only the version tells.
    if (!phase) tell('listening');
    else if (has) tell('learned');
  }

  function forget(): void {
    clearTimeout(timer);
    asked = null;
    store.publish(null);
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    forget,

    /** The device is told to learn: its next report says that it listens. */
    expect(slot: number): void {
      forget();
      asked = { slot, last: channelOf(line.device()) };
    },

    isBusy: () => false,

    /** Runs while the device is shown. Returns the function that ends it. */
    start: (): Unsubscribe =>
      line.follow({
        onNews: (registration, told) => told.size > 0 && hear(channelOf(registration)),
        onReplaced: forget,
        onRights: ({ canEdit }) => canEdit || forget(),
        // The commands of the device ask for what was missed.
        catchUp: () => undefined,
      }),
  };
}

const channelOf = (registration: Registration | null) =>
  registration ? channelsInOrder(registration)[0] : undefined;

const isFor = (slot: number, { pairing, channel }: PlainRecord) =>
  readFlag(pairing) && readNumber(channel) === slot;

const isRepeated = (before: PlainRecord, now: PlainRecord) =>
  Object.keys(now).every((name) => now[name] === before[name]);
