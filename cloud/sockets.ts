import { STATUS_CODES } from 'node:http';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer } from 'ws';
import type { RawData, WebSocket } from 'ws';
import { readJson, writeJson } from './json.ts';
import type { Journal } from './journal.ts';
import type { Session, User } from './records.ts';

export interface Connection {
  readonly session: Session;
  readonly socket: WebSocket;
}

export interface Acceptance {
  /** New sockets are closed with this code. */
  code?: number;
  /** New sockets get HTTP 503. */
  refuse?: boolean;
}

/** The open sockets of all users. */
export interface Sockets {
  upgrade(request: IncomingMessage, stream: Duplex, head: Buffer): void;
  /** Sends a frame to every socket of these users. */
  send(users: Iterable<User>, frame: object): void;
  answer(connection: Connection, frame: object): void;
  /** Any text, for tests. */
  sendRaw(text: string, user?: number): void;
  /** 1006 cuts the line. */
  close(code: number, whose?: { user?: number; session?: Session }): void;
  /** The line dies and neither end is told: nothing arrives any more, not even a goodbye. */
  mute(user?: number): void;
  accept(how: Acceptance): void;
  isOnline(session: Session): boolean;
}

interface Hooks {
  sessionOf(token: string): Session | undefined;
  /** Answers why the frame had no effect, if it had none, or tells `note` so later. */
  onFrame(
    connection: Connection,
    frame: unknown,
    note: (why: string | void) => void,
  ): string | void;
  onClose(session: Session): void;
  /** Null while no test reads it. */
  journal: Journal | null;
}

const SOCKET_PATH = /^\/backend\/ws\/main_app\/ws\/user\/?$/;
const MAX_FRAME_BYTES = 1024 * 1024;
// A client that reads nothing must not fill the memory.
const MAX_UNREAD_BYTES = 32 * 1024 * 1024;

export function createSockets(hooks: Hooks): Sockets {
  const server = new WebSocketServer({ noServer: true, maxPayload: MAX_FRAME_BYTES });
  const connections = new Map<number, Set<Connection>>();
  let acceptance: Acceptance = {};

  function open(socket: WebSocket, session: Session | undefined) {
    socket.on('error', () => socket.terminate());
    if (!session) return socket.close(4401, 'session ended');
    if (acceptance.code) return drop(socket, acceptance.code);
    const connection = { session, socket };
    const mine = connections.get(session.user.pk) ?? new Set();
    connections.set(session.user.pk, mine.add(connection));
    note(connection, { kind: 'open' });
    socket.on('message', (data, isBinary) => {
      if (mine.has(connection)) receive(connection, isBinary ? null : textOf(data));
    });
    socket.on('close', (code) => {
      mine.delete(connection);
      note(connection, { kind: 'close', code });
      hooks.onClose(session);
    });
  }

  function receive(connection: Connection, text: string | null) {
    const frame = text === null ? undefined : parse(text);
    const entry = note(connection, { kind: 'received', body: frame ?? text });
    const ignore = (why: string | void) => {
      if (entry && why) entry.ignored = why;
    };
    ignore(frame === undefined ? 'not a JSON text' : hooks.onFrame(connection, frame, ignore));
  }

  function note(
    { session }: Connection,
    fields: Pick<Parameters<Journal['add']>[0], 'kind' | 'body' | 'code'>,
  ) {
    return hooks.journal?.add({ user: session.user.pk, session: session.pk, ...fields });
  }

  function write(connection: Connection, text: string, frame: unknown) {
    const { socket } = connection;
    if (socket.readyState !== socket.OPEN) return;
    if (socket.bufferedAmount > MAX_UNREAD_BYTES) return socket.terminate();
    socket.send(text);
    note(connection, { kind: 'sent', body: frame });
  }

  function* everyConnection() {
    for (const mine of connections.values()) yield* mine;
  }

  return {
    upgrade(request, stream, head) {
      stream.on('error', () => stream.destroy());
      const url = URL.parse(request.url ?? '', 'http://service');
      if (acceptance.refuse) return refuse(stream, 503);
      if (!url || !SOCKET_PATH.test(url.pathname)) return refuse(stream, 404);
      const session = hooks.sessionOf(url.searchParams.get('id') ?? '');
      server.handleUpgrade(request, stream, head, (socket) => open(socket, session));
    },
    send(users, frame) {
      let text: string | undefined;
      for (const user of users) {
        for (const connection of connections.get(user.pk) ?? []) {
          write(connection, (text ??= writeJson(frame)), frame);
        }
      }
    },
    answer: (connection, frame) => write(connection, writeJson(frame), frame),
    sendRaw(text, user) {
      for (const connection of everyConnection()) {
        if (user === undefined || connection.session.user.pk === user) {
          write(connection, text, parse(text) ?? text);
        }
      }
    },
    close(code, { user, session } = {}) {
      for (const connection of everyConnection()) {
        if (user !== undefined && connection.session.user.pk !== user) continue;
        if (session && connection.session !== session) continue;
        connections.get(connection.session.user.pk)?.delete(connection);
        drop(connection.socket, code);
      }
    },
    mute(user) {
      for (const connection of everyConnection()) {
        if (user !== undefined && connection.session.user.pk !== user) continue;
        connections.get(connection.session.user.pk)?.delete(connection);
        connection.socket.pause();
      }
    },
    accept(how) {
      acceptance = how;
    },
    isOnline: (session) =>
      [...(connections.get(session.user.pk) ?? [])].some((entry) => entry.session === session),
  };
}

function textOf(data: RawData): string {
  if (Array.isArray(data)) return Buffer.concat(data).toString();
  return Buffer.isBuffer(data) ? data.toString() : Buffer.from(data).toString();
}

function drop(socket: WebSocket, code: number) {
  if (code === 1006) socket.terminate();
  else socket.close(code);
}

function refuse(stream: Duplex, status: number) {
  stream.end(`HTTP/1.1 ${status} ${STATUS_CODES[status]}\r\nConnection: close\r\n\r\n`);
}

function parse(text: string): unknown {
  try {
    return readJson(text);
  } catch {
    return undefined;
  }
}
