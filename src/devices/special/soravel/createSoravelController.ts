import type { Channel, PlainRecord, Registration } from '../../../core/model/types';
import { keepSame } from '../../../core/shapes/keepSame';
import { createStore, type Unsubscribe } from '../../../core/shapes/store';
import type { DeviceLine, Right } from '../../commands/createDeviceLine';
import { isVoid } from '../../commands/lineAnswer';
import { channelZero } from '../channelZero';
import {
  acceptSoravelState,
  ALL_CURTAINS,
  buildSoravelCommand,
  type CurtainBadge,
  hasValidPaired,
  initialSoravelState,
  isActiveStatus,
  RF_MASK,
  type SoravelCommand,
  type SoravelEvent,
  type SoravelRequest,
  type SoravelState,
  type SoravelStatus,
} from './soravelModel';

/** Milliseconds after which an operation that this app began and that did not end is given up. */
const PATIENCE = { sweep: 130_000, learn: 70_000, other: 10_000 };

export type SoravelTab = 'control' | 'management';
export type CurtainFilter = 'all' | CurtainBadge;

/** What the dialog is about. It outlives closing, and a turn of the screen. */
export interface SoravelChoice {
  readonly tab: SoravelTab;
  /** A curtain, or all of them. */
  readonly target: number;
  readonly filter: CurtainFilter;
}

/** What the device does. What it has learned stands in the live home. */
export interface SoravelActivity extends Pick<
  SoravelState,
  'lastEvent' | 'operation' | 'lastResult'
> {
  /** The device has told its state since its dialog was opened. */
  readonly ready: boolean;
  readonly choice: SoravelChoice;
}

const IDLE = { ready: false, lastEvent: null, operation: null, lastResult: null };
const START: SoravelChoice = { tab: 'control', target: 1, filter: 'all' };

/** Commands a curtain group, and follows what it does, whoever began it. */
export function createSoravelController(line: DeviceLine) {
  const { pk } = line;
  const store = createStore<SoravelActivity>({ ...IDLE, choice: START });
  /** What this app began, and what ends its sending. */
  let own: {
    readonly command: SoravelCommand;
    readonly sending: AbortController;
    /** By the clock: a phone that sleeps stops its timers. */
    readonly since: number;
  } | null = null;
  /** The next report is the answer to a question for the state. */
  let isAsked = false;
  /** The operation was sent over a connection that is gone: it may never have left. */
  let isDoubtful = false;
  /** The device was too busy to stop. */
  let isRefused = false;

  const state = (): SoravelState => ({
    ...initialSoravelState(channelZero(line.device())),
    ...store.getSnapshot(),
  });

  function publish(change: Partial<SoravelActivity>): void {
    const held = store.getSnapshot();
    const next = keepSame(held, { ...held, ...change });
    if (!next.operation) {
      own?.sending.abort();
      own = null;
    }
    if (next !== held) store.publish(next);
  }

  const end = (event: SoravelEvent, status: SoravelStatus) =>
    publish({ operation: null, lastResult: { ...event, status } });

  function takeNews(registration: Registration, isLive: boolean): void {
    const channel = channelZero(registration);
    if (!channel) return;
    // Whether an operation still runs is for a live report to say.
    if (!isLive && isActiveStatus(channel.data['status'])) return;
    const held = state();
    const next = acceptSoravelState(held, channel, { fresh: isLive });
    if (next === held) return;
    const { lastEvent, operation, lastResult } = next;
    if (isLive && keepsStop(next, channel)) return publish({ lastEvent });
    const hasEnded = isLive && isOver(next.operation, channel);
    publish({
      lastEvent,
      operation: hasEnded ? null : operation,
      // The device never told of the operation, so it did not get the command.
      lastResult:
        hasEnded && operation?.status === 'pending'
          ? { ...operation, status: 'failed', problem: 'line_dead' }
          : lastResult,
      ready: isLive || store.getSnapshot().ready,
    });
  }

  /** Keeps a stop that the device was too busy to take, and sends it again once the device is free. */
  function keepsStop({ operation, lastResult }: SoravelState, { data }: Channel): boolean {
    if (own?.command.command !== 'stop') return false;
    const isBusy = !operation && lastResult?.status === 'busy';
    // Without an operation the stop is done: an earlier press on it may have done what this one was refused.
    const stillWaits = isRefused && operation !== null;
    isRefused = isBusy || stillWaits;
    const isLate = Date.now() - own.since > PATIENCE.other;
    if (stillWaits && !isActiveStatus(data['status']) && !isLate) void run(own.command, 'canUse');
    return isBusy || stillWaits;
  }

  /**
   * While it works the device answers with its operation. Another answer means that the report of the
   * end was missed, or that the command never came.
   */
  function isOver(operation: SoravelEvent | null, { data }: Channel): boolean {
    const wasAsked = isAsked;
    isAsked = false;
    const isSnapshot = !data['action'] || data['action'] === 'state';
    return wasAsked && isSnapshot && (operation?.status !== 'pending' || isDoubtful);
  }

  const isIdle = () => store.getSnapshot().operation === null;

  function choose(change: Partial<SoravelChoice>, lastResult = store.getSnapshot().lastResult) {
    publish({ choice: { ...store.getSnapshot().choice, ...change }, lastResult });
  }

  /** The answer is a report like any other. */
  function syncState(): void {
    isAsked = true;
    void line.ask();
  }

  /** False when it cannot be asked for now. How it goes shows in `operation` and `lastResult`. */
  function sendCommand(request: SoravelRequest): boolean {
    const { action } = request;
    const right = isTeaching(action) ? 'canEdit' : 'canUse';
    if (!line.isReady(right, { endsOnly: action === 'cancel' })) return false;
    try {
      void run(buildSoravelCommand(state().paired, request), right);
      return true;
    } catch {
      end(asked(request), 'invalid_state');
      return false;
    }
  }

  const asked = (command: SoravelCommand): SoravelEvent => ({
    ...command,
    status: 'pending',
    missing: [],
    version: state().lastVersion,
  });

  async function run(command: SoravelCommand, right: Right): Promise<void> {
    own?.sending.abort();
    const sending = new AbortController();
    own = { command, sending, since: Date.now() };
    isDoubtful = false;
    isRefused = false;
    publish({ operation: { ...asked(command), isWaiting: true }, lastResult: null });
    const isLearning = command.action === 'learn';
    const finish = (data: PlainRecord) => pretend(data['paired'], command);
    const answer = await line.command(
      () => {
        const operation = asked(command);
        publish({ operation: { ...operation, baselineVersion: operation.version } });
        return { command: 'update_state', pk, index: 0, data: { ...command } };
      },
      {
        signal: sending.signal,
        patience: patienceFor(command),
        right,
        pretend: isLearning ? () => ({ ...command, status: 'learning' }) : finish,
        pretendLater: isLearning ? finish : undefined,
      },
    );
    if (own?.sending !== sending || answer === 'sent') return;
    if (isVoid(answer)) publish({ operation: null });
    else
      end(
        { ...asked(command), problem: answer },
        answer === 'device_silent' ? 'client_timeout' : 'failed',
      );
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    sendCommand,
    syncState,

    clearResult: () => publish({ lastResult: null }),

    /** The last result says nothing about another tab or curtain. */
    chooseTab: (tab: SoravelTab) => choose({ tab }, null),
    chooseTarget: (target: number) => isIdle() && choose({ target }, null),
    chooseFilter: (filter: CurtainFilter) => isIdle() && choose({ filter }),

    /** A command of this app is under way. */
    isBusy: () => own !== null,

    /** Runs while the device is shown. Returns the function that ends it. */
    start(): Unsubscribe {
      const stop = line.follow({
        onNews: (registration, told) => takeNews(registration, told.has(0)),
        onReplaced: () => publish(IDLE),
        onRights({ canUse }) {
          // A command of this app is ended by its line, which also says why.
          if (!canUse) publish({ lastResult: null, ...(own ? {} : { operation: null }) });
        },
        onConnection: () => (isDoubtful = true),
        // Controls wait for a fresh report: another phone may have taught or deleted curtains.
        onOpened: () => publish({ ready: false }),
        catchUp: syncState,
      });
      return () => {
        stop();
        publish(IDLE);
      };
    },
  };
}

/** How a device of the demo home ends what it was told. */
function pretend(paired: unknown, command: SoravelCommand): PlainRecord {
  const { action, curtain = 0, command: direction } = command;
  const status = action === 'cancel' ? 'cancelled' : 'success';
  if (!hasValidPaired(paired) || !direction || !isTeaching(action)) return { ...command, status };
  const bit = RF_MASK[direction];
  const next = paired.map((mask, at) => {
    if (at !== curtain - 1) return mask;
    return action === 'learn' ? mask | bit : mask & ~bit;
  });
  return { ...command, status, paired: next };
}

const isTeaching = (action: string | undefined) => action === 'learn' || action === 'forget';

function patienceFor({ action, curtain }: SoravelCommand): number {
  if (curtain === ALL_CURTAINS) return PATIENCE.sweep;
  return action === 'learn' ? PATIENCE.learn : PATIENCE.other;
}
