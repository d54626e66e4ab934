import type { Channel, Registration } from '../../../core/model/types';
import { keepSame } from '../../../core/shapes/keepSame';
import { createStore, type Unsubscribe } from '../../../core/shapes/store';
import { isDemoDevice } from '../../deviceIdentity';
import { channelZero } from '../channelZero';
import { awaitRights, type SpecialDevicePorts, watchDevice } from '../watchDevice';
import {
  acceptSoravelState,
  ALL_CURTAINS,
  buildSoravelCommand,
  type CurtainBadge,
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
export function createSoravelController(ports: SpecialDevicePorts) {
  const { pk, home, send, firmware, connection, owner, panelOwner } = ports;
  const store = createStore<SoravelActivity>({ ...IDLE, choice: START });
  /** Of the operation that this app began: its signal travels with the command. */
  let sending: AbortController | null = null;
  /** The next report is the answer to a question for the state. */
  let isAsked = false;
  let watchdog: ReturnType<typeof setTimeout> | undefined;

  const state = (): SoravelState => ({
    ...initialSoravelState(channelZero(home.device(pk))),
    ...store.getSnapshot(),
  });

  function publish(change: Partial<SoravelActivity>): void {
    const held = store.getSnapshot();
    const next = keepSame(held, { ...held, ...change });
    if (!next.operation) {
      sending?.abort();
      sending = null;
      clearTimeout(watchdog);
    }
    if (next !== held) store.publish(next);
  }

  const end = (event: SoravelEvent, status: SoravelStatus) =>
    publish({ operation: null, lastResult: { ...event, status } });

  function takeNews(isLive: boolean): void {
    const channel = channelZero(home.device(pk));
    if (!channel) return;
    // Whether an operation still runs is for a live report to say.
    if (!isLive && isActiveStatus(channel.data['status'])) return;
    const held = state();
    const next = acceptSoravelState(held, channel, { fresh: isLive });
    if (next === held) return;
    const { lastEvent, lastResult } = next;
    const operation = isLive && hasEnded(next.operation, channel) ? null : next.operation;
    publish({ lastEvent, operation, lastResult, ready: isLive || store.getSnapshot().ready });
  }

  /**
   * While it works the device answers with its operation. Another answer means that the report of the
   * end was missed.
   */
  function hasEnded(operation: SoravelEvent | null, { data }: Channel): boolean {
    const wasAsked = isAsked;
    isAsked = false;
    const isSnapshot = !data['action'] || data['action'] === 'state';
    return wasAsked && isSnapshot && operation !== null && operation.status !== 'pending';
  }

  const isIdle = () => store.getSnapshot().operation === null;

  function choose(change: Partial<SoravelChoice>, lastResult = store.getSnapshot().lastResult) {
    publish({ choice: { ...store.getSnapshot().choice, ...change }, lastResult });
  }

  const drop = () => publish({ operation: null, lastResult: null });

  /** The answer is a report like any other. */
  async function syncState(): Promise<boolean> {
    const registration = home.device(pk);
    if (!registration?.device.is_online || !owner.getSnapshot()) return false;
    if (isDemoDevice(registration)) {
      const { synchronized } = state();
      publish({ ready: synchronized });
      return synchronized;
    }
    isAsked = true;
    const result = await send({ command: 'get_state', pk }, { panelOwner }).catch(() => null);
    return result?.type === 'WS';
  }

  function mayBegin({ action }: SoravelRequest, registration: Registration): boolean {
    // What runs can be cancelled also while the device needs an update.
    if (action !== 'cancel' && firmware.isBlocked(pk)) return false;
    const { canUse, canEdit } = home.access(pk);
    const isAllowed = isTeaching(action) ? canEdit : canUse;
    return isAllowed && Boolean(registration.device.is_online) && owner.getSnapshot();
  }

  /** Whether the command went out. How it goes on shows in `operation` and `lastResult`. */
  async function sendCommand(request: SoravelRequest): Promise<boolean> {
    const registration = home.device(pk);
    if (!registration || !mayBegin(request, registration)) return false;
    const { paired, lastVersion: version } = state();
    let command: SoravelCommand;
    try {
      command = buildSoravelCommand(paired, request);
    } catch {
      end({ ...request, status: 'pending', missing: [], version }, 'invalid_state');
      return false;
    }
    const operation: SoravelEvent = {
      ...command,
      status: 'pending',
      missing: [],
      version,
      baselineVersion: version,
    };
    const own = begin(operation);
    const isCurrent = () => sending === own;
    if (isDemoDevice(registration)) return answerAsDemo(operation);
    const isAllowed = await awaitRights(home, own);
    if (!isCurrent()) return false;
    const message = { command: 'update_state', pk, index: 0, data: { ...command } } as const;
    const result = isAllowed
      ? await send(message, { signal: own.signal, panelOwner }).catch(() => null)
      : null;
    if (!isCurrent()) return false;
    if (result?.type === 'WS') return true;
    end({ ...operation, isUnreachable: !isAllowed || result?.type === 'Unavailable' }, 'failed');
    return false;
  }

  function begin(operation: SoravelEvent): AbortController {
    const own = new AbortController();
    const began = performance.now();
    sending?.abort();
    sending = own;
    clearTimeout(watchdog);
    watchdog = setTimeout(() => {
      void connection.isAnswering(pk, began).then((isAnswering) => {
        if (sending === own) end({ ...operation, isUnreachable: !isAnswering }, 'client_timeout');
      });
    }, patienceFor(operation));
    publish({ operation, lastResult: null });
    return own;
  }

  /** A device of the demo home learns and forgets at once. */
  function answerAsDemo(operation: SoravelEvent): boolean {
    const { action, curtain = 0, command } = operation;
    const channel = channelZero(home.device(pk));
    const { paired } = state();
    if (channel && paired && command && isTeaching(action)) {
      const bit = RF_MASK[command];
      const next = paired.map((mask, at) => {
        if (at !== curtain - 1) return mask;
        return action === 'learn' ? mask | bit : mask & ~bit;
      });
      const version = Number(channel.version ?? 0) + 1;
      const channels = [{ ...channel, version, data: { paired: next } }];
      home.takeReport({ pk, device: { channels } });
    }
    end(operation, action === 'cancel' ? 'cancelled' : 'success');
    return true;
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
    isBusy: () => sending !== null,

    /** Runs while the device is shown. Returns the function that ends it. */
    start(): Unsubscribe {
      const stop = watchDevice(ports, {
        onNews: takeNews,
        onReplaced: () => publish(IDLE),
        onRights({ canUse, canEdit }) {
          const { operation } = store.getSnapshot();
          if (!canUse || (!canEdit && isTeaching(operation?.action))) drop();
        },
        onBlocked: drop,
        // What can be pressed must be what the device knows now.
        onOpened: () => publish({ ready: false }),
        ask: () => void syncState(),
      });
      return () => {
        stop();
        publish(IDLE);
      };
    },
  };
}

const isTeaching = (action: string | undefined) => action === 'learn' || action === 'forget';

function patienceFor({ action, curtain }: SoravelEvent): number {
  if (curtain === ALL_CURTAINS) return PATIENCE.sweep;
  return action === 'learn' ? PATIENCE.learn : PATIENCE.other;
}
