import type { Connection, OpenConnection, SocketEvents } from './reconnectingSocket';

/** One connection as the service sees it, for tests. */
export interface FakeConnection {
  address: string;
  /** Raises what the network would raise. */
  events: SocketEvents;
  sent: string[];
  closed: { code: number; reason: string } | null;
  /** False once either side has ended it. */
  alive: boolean;
  accept: () => void;
  end: (code: number) => void;
}

/** The real socket also tells of its own closing, later on: so does this one. */
export function createFakeConnections(): { open: OpenConnection; all: FakeConnection[] } {
  const all: FakeConnection[] = [];
  const open: OpenConnection = (address, events) => {
    let isOpen = false;
    const end = (code: number) => {
      isOpen = false;
      fake.alive = false;
      events.onClose(code);
    };
    const fake: FakeConnection = {
      address,
      events,
      sent: [],
      closed: null,
      alive: true,
      end,
      accept() {
        isOpen = true;
        events.onOpen();
      },
    };
    all.push(fake);
    const connection: Connection = {
      isOpen: () => isOpen,
      send: (text) => fake.sent.push(text),
      close(code, reason) {
        fake.closed = { code, reason };
        fake.alive = false;
        queueMicrotask(() => end(code));
      },
    };
    return connection;
  };
  return { open, all };
}
