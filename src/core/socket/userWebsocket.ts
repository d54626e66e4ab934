import { isAppActive, subscribe as subscribeAppState } from '../../platform/appState';
import { hearService, isOnline, subscribe as subscribeNetwork } from '../../platform/network';
import { userApi } from '../api/endpoints/userApi';
import { appConfig } from '../config/appConfig';
import { buildConfig } from '../config/buildConfig';
import { liveHome } from '../family/liveHome';
import { registrations } from '../model/records';
import type { OutgoingMessage, ResourceId } from '../model/types';
import { panelRuntime } from '../panel/panelRuntime';
import type { SessionSnapshot } from '../session/createSessionController';
import { sessionStore } from '../session/sessionStore';
import { createRetry } from '../shapes/retry';
import { createStore, type Unsubscribe } from '../shapes/store';
import { until } from '../shapes/until';
import { handleMessage } from './incoming';
import { createLifeSign } from './lifeSign';
import {
  type IncomingCommand,
  type IncomingPayloads,
  isUnauthorizedCloseCode,
  parseUserWebSocketMessage,
  USER_WS_STATES,
  type UserWebSocketState,
} from './protocol';
import {
  createReconnectingSocket,
  type OpenConnection,
  type ReconnectingSocket,
  type SocketEvents,
} from './reconnectingSocket';
import { type SendOptions, sendMessage, type UserWebSocketSendResult } from './sending';
import { UserWebSocketSubscriptions } from './subscriptions';

export interface UserWebSocketConnectionSnapshot {
  readonly state: UserWebSocketState;
  /** The connection is open, and no answer of the service is overdue. */
  readonly connected: boolean;
  /** Attempts since the last stable connection. */
  readonly retryCount: number;
  /** A word that names why, such as "network-unavailable". */
  readonly reason: string | null;
}

/** With these codes the service ended the session itself; the others leave that open. */
const SESSION_ENDED = [4001, 4401];

const REJECTED = 'auth-rejected';
const NO_ANSWER = 'no-answer';

/** Milliseconds that whoever was let down by a dead line waits for a new one, to be told then. */
const REOPENING = 2_000;

/** Asks whether the service accepts the session. If it does not, the HTTP client ends the session. */
async function isAccepted({ generation, token }: SessionSnapshot): Promise<boolean> {
  const { deviceName, version } = buildConfig;
  const body = { token: token ?? '', device_name: deviceName, app_version: version };
  const reply = await userApi.status(body, { sessionGeneration: generation }).catch(() => null);
  return reply?.ok === true;
}

/**
 * The one live connection of the signed-in user: device reports come in, commands go out. It runs
 * while it is wanted, the service can be reached and the app is in the foreground.
 */
export class UserWebsocket {
  private static instance: UserWebsocket | null = null;

  static getInstance(): UserWebsocket {
    UserWebsocket.instance ??= new UserWebsocket();
    return UserWebsocket.instance;
  }

  private readonly connection = createStore<UserWebSocketConnectionSnapshot>({
    state: USER_WS_STATES.IDLE,
    connected: false,
    retryCount: 0,
    reason: null,
  });
  private readonly subscriptions = new UserWebSocketSubscriptions((error) =>
    console.warn('WebSocket subscriber failed', error),
  );
  private readonly open: OpenConnection | undefined;
  /** Exists only while the network is there and the app is in the foreground. */
  private socket: ReconnectingSocket | null = null;
  private readonly lifeSign = createLifeSign({
    devices: () => registrations(liveHome.getSnapshot().family).map(({ pk }) => pk),
    ask: (pk) => this.ask(pk),
    doubt: liveHome.doubt,
    onChange: (isAnswering) =>
      this.setConnectionState(USER_WS_STATES.CONNECTED, isAnswering ? null : NO_ANSWER),
    // A new one at once is for a press alone: every home of the town may have noticed it now.
    onDead: (isWaiting) => (isWaiting ? this.renew(NO_ANSWER) : this.socket?.abandon(NO_ANSWER)),
  });
  /** Asks again after a refusal: a panel hangs on its wall for years, and nobody starts it anew. */
  private readonly admission = createRetry(() => void this.askForAdmission());
  private online = true;
  private appActive = true;
  /** Empty while no connection is wanted. */
  private lifecycleUnsubscribers: Unsubscribe[] = [];

  /** Tests bring their own way to open a connection. */
  constructor(open?: OpenConnection) {
    this.open = open;
  }

  get connected(): boolean {
    return this.connection.getSnapshot().connected && !!this.socket?.isOpen();
  }

  is_connected(): boolean {
    return this.connected;
  }

  readonly getConnectionSnapshot = this.connection.getSnapshot;

  /** Calls the listener at once, and again at every change. */
  readonly subscribeConnection = (
    listener: (snapshot: UserWebSocketConnectionSnapshot) => void,
  ): Unsubscribe => {
    const unsubscribe = this.connection.subscribe(listener);
    listener(this.connection.getSnapshot());
    return unsubscribe;
  };

  /** Follows the messages about one device or one scene, until `disconnect` at the latest. */
  subscribe<Command extends IncomingCommand>(
    command: Command,
    entityId: ResourceId | null | undefined,
    listener: (payload: IncomingPayloads[Command]) => void,
  ): Unsubscribe {
    return this.subscriptions.subscribe(command, entityId, listener);
  }

  /** True when this call opened a socket, which need not be connected yet. */
  connect(): boolean {
    this.startLifecycleListeners();
    return this.ensureSocket(USER_WS_STATES.CONNECTING);
  }

  reconnect(): boolean {
    this.startLifecycleListeners();
    if (!this.socket) return this.ensureSocket();
    this.renew('manual-reconnect');
    return true;
  }

  /** Nobody who followed a message hears anything from here on, not even after a new `connect`. */
  disconnect(): void {
    this.admission.reset();
    this.stopLifecycleListeners();
    this.closeSocket('client-disconnect');
    this.subscriptions.clear();
    this.setConnectionState(USER_WS_STATES.IDLE);
  }

  async send(
    message: OutgoingMessage,
    options: SendOptions = {},
  ): Promise<UserWebSocketSendResult> {
    const result = this.write(message, options, () => this.connected);
    if (result.type !== 'Unavailable' || message.command === 'get_state') return result;
    this.lifeSign.replaceSilent();
    this.socket?.hurry();
    await this.reopened();
    return result;
  }

  /**
   * Whether the service gave a sign of life since that moment of `performance.now()`, in which the
   * device was sent a command that it did not answer. Only then is the device to blame. Without a
   * sign until now the service is asked for one, which usually takes 3 s at most.
   */
  async isAnswering(device: ResourceId, since: number): Promise<boolean> {
    const isAnswering = await this.lifeSign.isAnswering(device, since);
    if (!isAnswering) await this.reopened();
    return isAnswering;
  }

  /** Whether all that was sent until now has arrived, for what the service does not answer itself. */
  async hasArrived(): Promise<boolean> {
    const hasArrived = await this.lifeSign.hasArrived();
    if (!hasArrived) await this.reopened();
    return hasArrived;
  }

  /** Waits a moment for the line that takes the place of a lost one: the next press shall work. */
  private reopened(): Promise<void> {
    const lost = this.connection.getSnapshot();
    // Any news ends the wait: when the new line fails as well, nobody is kept waiting for the next one.
    const isNews = (now: UserWebSocketConnectionSnapshot) =>
      now !== lost || now.state !== USER_WS_STATES.RECONNECTING;
    return until(this.connection, isNews, { patience: REOPENING });
  }

  private write(message: OutgoingMessage, options: SendOptions, isOpen: () => boolean) {
    return sendMessage(message, options, {
      isOpen,
      write: (text) => this.socket?.send(text),
      onBroken: () => this.renew('send-failed'),
    });
  }

  /** Asks a device for its state, also while an answer is overdue and commands are refused. */
  private ask(pk: ResourceId): boolean {
    const options = { panelOwner: panelRuntime.capture() };
    const isOpen = () => !!this.socket?.isOpen();
    return this.write({ command: 'get_state', pk }, options, isOpen).type === 'WS';
  }

  private ensureSocket(state: UserWebSocketState = USER_WS_STATES.RECONNECTING): boolean {
    if (!this.online) {
      this.setConnectionState(USER_WS_STATES.OFFLINE, 'network-unavailable');
      return false;
    }
    if (!this.appActive) {
      this.setConnectionState(USER_WS_STATES.PAUSED, 'app-inactive');
      return false;
    }
    return this.socket ? this.connected : this.openSocket(state);
  }

  private openSocket(state: UserWebSocketState): boolean {
    const session = sessionStore.getSnapshot();
    if (!session.token) {
      this.giveUp('missing-token');
      return false;
    }
    this.setConnectionState(state);
    // The address holds the token: it must not reach a log, not even through an exception.
    const address = `${appConfig.serverWsBaseUrl}/user/?id=${encodeURIComponent(session.token)}`;
    try {
      this.socket = createReconnectingSocket(address, this.eventsOf(session), this.open);
      return true;
    } catch {
      this.setConnectionState(USER_WS_STATES.FAILED, 'socket-create-failed');
      return false;
    }
  }

  /** A socket that was closed or replaced raises no more events. */
  private eventsOf(session: SessionSnapshot): SocketEvents {
    const lost = (reason: string) => this.setConnectionState(USER_WS_STATES.RECONNECTING, reason);
    return {
      onOpen: () => {
        hearService();
        this.lifeSign.start();
        this.setConnectionState(USER_WS_STATES.CONNECTED);
      },
      onMessage: (frame) => {
        hearService();
        const message = parseUserWebSocketMessage(frame);
        const isReport = message.ok && message.command === 'new_state';
        this.lifeSign.hear(isReport ? message.entityId : undefined);
        this.admission.reset();
        handleMessage(message, this.subscriptions);
      },
      onError: () => lost('socket-error'),
      onClose: (code) => {
        this.lifeSign.stop();
        if (isUnauthorizedCloseCode(code)) this.reject(code, session);
        else lost('socket-closed');
      },
    };
  }

  /** The service does not accept the user: it says that the session ended, or is asked whether. */
  private reject(code: number, session: SessionSnapshot): void {
    this.giveUp(REJECTED);
    if (SESSION_ENDED.includes(code)) {
      void sessionStore.expire(session.generation);
      return;
    }
    void isAccepted(session);
    if (panelRuntime.getSnapshot().enabled) this.admission.later();
  }

  private async askForAdmission(): Promise<void> {
    const accepted = await isAccepted(sessionStore.getSnapshot());
    if (this.connection.getSnapshot().reason !== REJECTED) return;
    if (accepted) this.connect();
    else this.admission.later();
  }

  /** Nothing reconnects until the next `connect`. */
  private giveUp(reason: string): void {
    this.stopLifecycleListeners();
    this.closeSocket(reason);
    this.setConnectionState(USER_WS_STATES.UNAUTHORIZED, reason);
  }

  private renew(reason: string): void {
    this.lifeSign.stop();
    this.setConnectionState(USER_WS_STATES.RECONNECTING, reason);
    this.socket?.renew(1000, reason);
  }

  private closeSocket(reason: string): void {
    const socket = this.socket;
    this.socket = null;
    this.lifeSign.stop();
    socket?.close(1000, reason);
  }

  private pause(state: UserWebSocketState, reason: string): void {
    this.closeSocket(reason);
    this.setConnectionState(state, reason);
  }

  private resume(): void {
    if (this.online && this.appActive) this.ensureSocket();
  }

  private startLifecycleListeners(): void {
    if (this.lifecycleUnsubscribers.length) return;
    const { generation } = sessionStore.getSnapshot();
    this.online = isOnline();
    this.appActive = isAppActive();
    this.lifecycleUnsubscribers = [
      sessionStore.subscribe((session) => {
        if (session.generation !== generation) this.disconnect();
      }),
      subscribeNetwork((network) => this.followNetwork(isOnline(network))),
      subscribeAppState((state) => this.followApp(isAppActive(state))),
    ];
  }

  private stopLifecycleListeners(): void {
    this.lifecycleUnsubscribers.forEach((unsubscribe) => unsubscribe());
    this.lifecycleUnsubscribers = [];
  }

  private followNetwork(online: boolean): void {
    if (online === this.online) return;
    this.online = online;
    if (online) this.resume();
    else this.pause(USER_WS_STATES.OFFLINE, 'network-unavailable');
  }

  private followApp(active: boolean): void {
    if (active === this.appActive) return;
    this.appActive = active;
    if (active) this.resume();
    // Whoever hears only after this that the app goes may have a last word for a device.
    else queueMicrotask(() => this.rest());
  }

  private rest(): void {
    const isWanted = this.lifecycleUnsubscribers.length > 0;
    if (isWanted && !this.appActive) this.pause(USER_WS_STATES.PAUSED, 'app-inactive');
  }

  private setConnectionState(state: UserWebSocketState, reason: string | null = null): void {
    const connected = state === USER_WS_STATES.CONNECTED && reason === null;
    const next = { state, connected, retryCount: this.socket?.retryCount() ?? 0, reason };
    const held = this.connection.getSnapshot();
    const isSame =
      held.state === state && held.reason === reason && held.retryCount === next.retryCount;
    if (!isSame) this.connection.publish(next);
  }
}
