import type { ToldChannels } from '../../core/family/heldDevice';
import type { LiveHome } from '../../core/family/liveHome';
import type { OutgoingMessage, Registration, ResourceId } from '../../core/model/types';
import type { PanelOwner } from '../../core/panel/types';
import { createGeneration } from '../../core/shapes/generation';
import type { ReadableStore, Unsubscribe } from '../../core/shapes/store';
import type { UserWebSocketSendResult } from '../../core/socket/sending';
import type { UserWebsocket } from '../../core/socket/userWebsocket';
import { commandOwner } from '../deviceIdentity';
import type { FirmwarePolicy } from '../firmware/policy/createFirmwarePolicy';
import type { ScreenInFront } from '../interaction/screenInFront';
import { createDemoAnswers, type DemoCommand } from './demoAnswers';
import type { LineAnswer, LineProblem } from './lineAnswer';

const NOTHING_TOLD: ToldChannels = new Set();

export type Right = 'canUse' | 'canEdit';

export interface LineServices {
  home: Pick<
    LiveHome,
    'getSnapshot' | 'confirmed' | 'device' | 'access' | 'follow' | 'takeReport' | 'doubt'
  >;
  socket: Pick<UserWebsocket, 'send' | 'isAnswering'> & {
    isOpen: () => boolean;
    subscribe: (listener: () => void) => Unsubscribe;
  };
  firmware: Pick<FirmwarePolicy, 'isBlocked' | 'subscribe'>;
  /** Whether the dialog of the device is open. */
  dialog: ReadableStore<boolean>;
  /** Runs something once the screen shows what was drawn last. */
  whenShown: (run: () => void) => Unsubscribe;
  panelOwner: PanelOwner;
}

export interface CommandOptions extends DemoCommand {
  /** Aborted when the device has answered, or nobody waits for it any more. */
  signal: AbortSignal;
  /** Milliseconds that the device has to answer. Without them the command is done once it was sent. */
  patience?: number;
  right?: Right;
}

export interface LineHandlers {
  /** Something was told of the device; `told` are the channels that it just reported itself. */
  onNews: (registration: Registration, told: ToldChannels) => void;
  /** Another device stands behind the registration, or the same one behind another bridge. */
  onReplaced: () => void;
  /** The rights to the device became known, or changed. While the device needs an update there are none. */
  onRights: (rights: Readonly<Record<Right, boolean>>) => void;
  /** The connection was lost, or there is a new one. */
  onConnection?: (isOpen: boolean) => void;
  /** The screen is no longer in front. Commands go on, unless this ends them. */
  onLeave?: () => void;
  /** Somebody looks at the dialog from now on, or the device came back while they did. */
  onOpened?: () => void;
  /**
   * News of the device may have been missed. Without this handler the line asks for its state.
   * `isNewCard`: nothing happened but that a card was drawn.
   */
  catchUp?: (isNewCard: boolean) => void;
}

/** A command that left for the device. */
interface Running {
  readonly right: Right;
  readonly end: (answer: LineAnswer) => void;
}

const NO_RIGHTS = { canUse: false, canEdit: false };

/**
 * The way from a screen to one device and back: whatever decides whether a command may go out, and what
 * became of it. What counts as the answer of the device is for its controller to say.
 */
export function createDeviceLine(
  pk: ResourceId,
  screen: ScreenInFront,
  { home, socket, firmware, dialog, whenShown, panelOwner }: LineServices,
) {
  const running = new Set<Running>();
  let isFollowed = false;
  let known = identity();
  let isConnected = socket.isOpen();
  /** A new one begins whenever the person leaves the screen. */
  const visits = createGeneration();
  const demo = createDemoAnswers(pk, home);

  const device = () => home.device(pk);
  /** The device is on the screen that somebody looks at. */
  const isWatched = () => isFollowed && device() !== null && screen.getSnapshot();
  const rights = () => (firmware.isBlocked(pk) ? NO_RIGHTS : home.access(pk));

  /** Empty while another home is on the screen. */
  function identity(): string {
    const registration = home.device(pk);
    return registration ? commandOwner(registration) : '';
  }

  /** Asks for the state of the device; false when the question did not leave. */
  async function ask(signal?: AbortSignal): Promise<boolean> {
    if (demo.isDemo()) {
      demo.tellState();
      return true;
    }
    const result = await socket
      .send({ command: 'get_state', pk }, { signal, panelOwner })
      .catch(() => null);
    return result?.type === 'WS';
  }

  /** Null once the right is confirmed: no press is lost to a home that is being read. */
  async function awaitRight(right: Right, signal: AbortSignal): Promise<LineProblem | null> {
    const isConfirmed = await home.confirmed(signal);
    if (signal.aborted) return 'cancelled';
    if (!isConfirmed && home.getSnapshot().family) return 'home_unread';
    return home.access(pk)[right] ? null : 'no_access';
  }

  async function command(
    /** Called when the message leaves: much can change while the right is confirmed. */
    makeMessage: () => OutgoingMessage,
    { signal, patience, right = 'canUse', ...pretence }: CommandOptions,
  ): Promise<LineAnswer> {
    const meantFor = known;
    const visit = visits.current();
    const isConfirmed = home.getSnapshot().isConfirmed && home.access(pk)[right];
    const refusal = isConfirmed ? null : await awaitRight(right, signal);
    if (refusal) return refusal;
    // Nothing may move behind the person's back, least of all when the phone wakes up hours later.
    if (signal.aborted || known !== meantFor || !visits.isCurrent(visit)) return 'cancelled';

    return new Promise((resolve) => {
      const own: Running = { right, end };
      running.add(own);
      signal.addEventListener('abort', () => end('cancelled'), { once: true });
      const since = performance.now();
      const timer = patience && setTimeout(() => void findFault(), patience);
      const message = makeMessage();
      if (demo.isDemo()) {
        demo.obey(message.index, pretence);
        hand('sent');
      } else void socket.send(message, { signal, panelOwner }).then(answerOf, failed).then(hand);

      function hand(answer: LineAnswer): void {
        if (answer !== 'sent' || !patience) end(answer);
      }
      /** The device kept silent, or nothing reaches the service any more. */
      async function findFault(): Promise<void> {
        const isAnswering = await socket.isAnswering(pk, since);
        if (!running.has(own)) return;
        end(isAnswering ? 'device_silent' : 'line_dead');
        if (isAnswering) home.doubt();
      }
      function end(answer: LineAnswer): void {
        running.delete(own);
        clearTimeout(timer);
        resolve(answer);
      }
    });
  }

  function endAll(answer: LineAnswer, isOver: (command: Running) => boolean): void {
    [...running].filter(isOver).forEach(({ end }) => end(answer));
  }

  function follow({
    onNews,
    onReplaced,
    onRights,
    onConnection,
    onLeave,
    onOpened,
    catchUp = () => void ask(),
  }: LineHandlers): Unsubscribe {
    let isInFront = screen.getSnapshot();
    let openedFor = '';
    let granted: object | null = null;

    function checkRights(): void {
      const isBlocked = firmware.isBlocked(pk);
      const next = rights();
      // While the home is read nobody has lost a right.
      if (next === granted || !(isBlocked || home.getSnapshot().isConfirmed)) return;
      granted = next;
      onRights(next);
      endAll(isBlocked ? 'update_needed' : 'cancelled', ({ right }) => !next[right]);
    }

    function hear(told: ToldChannels): void {
      const registration = device();
      // While another home is on the screen nothing is known of this device.
      if (registration) {
        const isReplaced = known !== '' && identity() !== known;
        known = identity();
        if (isReplaced) {
          onReplaced();
          endAll('cancelled', () => true);
        }
        onNews(registration, told);
      }
      checkRights();
      lookAtDialog();
    }

    function hearConnection(): void {
      const wasConnected = isConnected;
      isConnected = socket.isOpen();
      if (isConnected === wasConnected) return;
      onConnection?.(isConnected);
      if (isConnected && isInFront) catchUp(false);
    }

    function lookAtDialog(): void {
      const isSeen = dialog.getSnapshot() && isInFront;
      const isOnline = Boolean(device()?.device.is_online);
      const next = isSeen ? `${known} ${isOnline}` : '';
      if (next === openedFor) return;
      openedFor = next;
      if (isSeen) onOpened?.();
      if (isSeen && isOnline) catchUp(false);
    }

    function hearScreen(): void {
      const wasInFront = isInFront;
      isInFront = screen.getSnapshot();
      if (isInFront === wasInFront) return;
      if (!isInFront) {
        visits.next();
        onLeave?.();
      }
      // An open dialog asks by itself.
      else if (!dialog.getSnapshot()) catchUp(false);
      lookAtDialog();
    }

    isFollowed = true;
    hear(NOTHING_TOLD);
    hearConnection();
    const stops = [
      isInFront && !dialog.getSnapshot() ? whenShown(() => catchUp(true)) : () => undefined,
      home.follow(pk, hear),
      firmware.subscribe(pk, checkRights),
      socket.subscribe(hearConnection),
      dialog.subscribe(lookAtDialog),
      screen.subscribe(hearScreen),
    ];
    return () => {
      isFollowed = false;
      stops.forEach((stop) => stop());
    };
  }

  return {
    pk,
    device,
    rights,
    ask,
    awaitRight,
    command,
    follow,
    /** Waits while the home is read. False when it has gone, or when the signal aborts. */
    confirmed: home.confirmed,
    isWatched,
    isConnected: socket.isOpen,
    isOpened: dialog.getSnapshot,

    /** Whether a command may be asked for. What runs can be ended also while an update is needed. */
    isReady(right: Right, { endsOnly = false } = {}): boolean {
      const held = endsOnly ? home.access(pk) : rights();
      return isWatched() && Boolean(device()?.device.is_online) && held[right];
    },
  };
}

export type DeviceLine = ReturnType<typeof createDeviceLine>;

const failed = (): LineAnswer => 'not_connected';

function answerOf({ type }: UserWebSocketSendResult): LineAnswer {
  switch (type) {
    case 'WS':
    case 'Mock':
      return 'sent';
    case 'FirmwareUpdateRequired':
      return 'update_needed';
    case 'PolicyDenied':
      return 'no_access';
    case 'Cancelled':
      return 'cancelled';
    case 'Unavailable':
      return 'not_connected';
  }
}
