import { createGeneration } from '../shapes/generation';

export interface SocketEvents {
  onOpen: () => void;
  onMessage: (frame: unknown) => void;
  onError: () => void;
  onClose: (code: number) => void;
}

export interface Connection {
  isOpen: () => boolean;
  send: (text: string) => void;
  close: (code: number, reason: string) => void;
}

export type OpenConnection = (address: string, events: SocketEvents) => Connection;

export const openWebSocket: OpenConnection = (address, events) => {
  const socket = new WebSocket(address);
  socket.onopen = () => events.onOpen();
  socket.onmessage = ({ data }) => events.onMessage(data);
  socket.onerror = () => events.onError();
  socket.onclose = ({ code }) => events.onClose(code);
  return {
    isOpen: () => socket.readyState === WebSocket.OPEN,
    send: (text) => socket.send(text),
    close: (code, reason) => socket.close(code, reason),
  };
};

export interface ReconnectingSocket extends Connection {
  /** Attempts since the last stable connection. */
  retryCount: () => number;
  /** Ends the connection and opens a new one at once. */
  renew: (code: number, reason: string) => void;
  /** Takes the connection for lost, and comes back as after any loss. */
  abandon: (reason: string) => void;
  /** After a loss it comes back at once, and not after a pause. */
  hurry: () => void;
}

/** Milliseconds. */
const CONNECT_LIMIT = 10_000;
const STABLE_AFTER = 5_000;
const LONGEST_DELAY = 30_000;
const GROWTH = 1.5;
/** Drawn once, so that after an outage not every home comes back at the same moment. */
const SHORTEST_DELAY = 1_000 + Math.random() * 3_000;

/**
 * A connection that comes back for ever, until it is closed. Nothing is queued: what is sent while
 * it is down throws. Its own closing and renewing raise no event, and neither do connections that
 * it has replaced.
 */
export function createReconnectingSocket(
  address: string,
  events: SocketEvents,
  open: OpenConnection = openWebSocket,
): ReconnectingSocket {
  const attempts = createGeneration();
  let connection: Connection | null = null;
  let retryCount = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function restartTimer(delay: number, run: () => void): void {
    clearTimeout(timer);
    timer = setTimeout(run, delay);
  }

  function start(): void {
    const attempt = attempts.next();
    const whenCurrent =
      <Values extends unknown[]>(handle: (...values: Values) => void) =>
      (...values: Values) => {
        if (attempts.isCurrent(attempt)) handle(...values);
      };
    connection = open(address, {
      onOpen: whenCurrent(() => {
        restartTimer(STABLE_AFTER, () => (retryCount = 0));
        events.onOpen();
      }),
      onMessage: whenCurrent(events.onMessage),
      onError: whenCurrent(events.onError),
      onClose: whenCurrent(lose),
    });
    // The time limit begins only now: where the platform refuses the address and throws, nothing may run on.
    restartTimer(CONNECT_LIMIT, () => abandon('timeout'));
  }

  function abandon(reason: string): void {
    close(1000, reason);
    lose(1006);
  }

  function lose(code: number): void {
    attempts.next();
    connection = null;
    const delay = Math.min(SHORTEST_DELAY * GROWTH ** retryCount, LONGEST_DELAY);
    retryCount += 1;
    restartTimer(delay, start);
    events.onClose(code);
  }

  function close(code: number, reason: string): void {
    attempts.next();
    clearTimeout(timer);
    const closing = connection;
    connection = null;
    closing?.close(code, reason);
  }

  start();
  return {
    retryCount: () => retryCount,
    isOpen: () => connection?.isOpen() ?? false,
    send(text) {
      if (!connection?.isOpen()) throw new Error('The socket is not open');
      connection.send(text);
    },
    close,
    renew(code, reason) {
      close(code, reason);
      retryCount = 0;
      start();
    },
    abandon,
    hurry: () => connection ?? start(),
  };
}
