import type { Language } from '../cloud/language.ts';
import type { Outcome } from '../cloud/records.ts';

/** One entry of what the service saw and sent. */
export interface JournalEntry {
  n: number;
  at: string;
  kind: 'request' | 'received' | 'sent' | 'open' | 'close';
  user?: number | null;
  session?: number | null;
  method?: string;
  path?: string;
  query?: Record<string, string>;
  headers?: Record<string, string>;
  status?: number;
  body?: unknown;
  code?: number;
  ignored?: string;
}

/** Changes how the service answers one kind of request. */
export interface Rule {
  method?: string;
  /** As in the service's own addresses without the common beginning; `*` stands for one segment. */
  path: string;
  times?: number;
  delayMs?: number;
  /** Waits until the rule is removed. */
  hold?: boolean;
  status?: number;
  headers?: Record<string, string>;
  body?: unknown;
  /** Cuts the connection without an answer. */
  drop?: boolean;
  /** Carries the request out before the rule acts: a late or lost reply. */
  apply?: boolean;
}

export interface DeviceChange {
  online?: boolean;
  /** "commands" leaves only questions for the state answered, "all" nothing. */
  silent?: false | 'commands' | 'all';
  /** How long it thinks before it heeds a message. */
  replyMs?: number;
  /**
   * By channel, as if changed by hand. A doorbell is pressed with `ringing: true` and sees a visitor
   * with `distance_mm`; a gateway's datapoint gets stale with `quality: 2`.
   */
  data?: Record<string, Record<string, unknown>>;
  /** How operations go on and end: learning, sweeps, writes. */
  outcome?: Outcome;
}

export type CloudControls = ReturnType<typeof createCloudControls>;

/** The local cloud's test controls. Devices are named by their registration's key. */
export function createCloudControls(address: string) {
  async function call(method: string, path: string, body?: object) {
    const response = await fetch(address + path, {
      method,
      headers: { 'Content-Type': 'application/json' },
      body: body && JSON.stringify(body),
    });
    if (!response.ok)
      throw new Error(`${method} ${path}: ${response.status} ${await response.text()}`);
    return response.json();
  }

  return {
    /** Back to the seed; `devices` adds that many switches to the second home. */
    reset: (seed: { devices?: number; language?: Language } = {}) => call('POST', '/reset', seed),
    /** Answers a function that removes the rule and lets held requests go. */
    async rule(rule: Rule): Promise<() => Promise<void>> {
      const { id }: { id: number } = await call('POST', '/rules', rule);
      return () => call('DELETE', `/rules/${id}`);
    },
    device: (registration: number, change: DeviceChange) =>
      call('PATCH', `/devices/${registration}`, change),
    report: (registration: number, report: object) =>
      call('POST', `/devices/${registration}/report`, report),
    firmware: (registration: number, update: object) =>
      call('PUT', `/devices/${registration}/firmware`, update),
    endSessions: (user?: number) => call('POST', '/sessions/end', { user }),
    closeSockets: (code: number, user?: number) => call('POST', '/sockets/close', { user, code }),
    /** The open sockets die without a word to either end. New ones work. */
    muteSockets: (user?: number) => call('POST', '/sockets/mute', { user }),
    /** Without an argument the service takes sockets again as usual. */
    acceptSockets: (answer: { code?: number; refuse?: boolean } = {}) =>
      call('PUT', '/sockets/accept', answer),
    send: (frame: object | string, user?: number) => call('POST', '/sockets/send', { user, frame }),
    advance: (milliseconds: number) => call('POST', '/clock', { advanceMs: milliseconds }),
    journal: (after = 0): Promise<{ last: number; entries: JournalEntry[] }> =>
      call('GET', `/journal?after=${after}`),
  };
}

/** What the app sent about a device since that place in the service's journal. */
export async function sentTo(cloud: CloudControls, pk: number, since = 0): Promise<unknown[]> {
  const { entries } = await cloud.journal(since);
  return entries
    .filter(({ kind }) => kind === 'received')
    .map(({ body }) => body)
    .filter((body) => typeof body === 'object' && body && 'pk' in body && body.pk === pk);
}

/** What it told the channels to become. */
export async function commandsTo(cloud: CloudControls, pk: number, since = 0): Promise<unknown[]> {
  const messages = await sentTo(cloud, pk, since);
  return messages.flatMap((message) =>
    typeof message === 'object' && message && 'data' in message && 'index' in message
      ? [[message.index, message.data]]
      : [],
  );
}

/** What the app changed at the service and told devices to do, since that place in its journal. */
export async function doneSince(cloud: CloudControls, since: number): Promise<unknown[]> {
  const { entries } = await cloud.journal(since);
  return entries
    .filter(({ kind, method }) => kind === 'received' || (method && method !== 'GET'))
    .map(({ method, path, body }) => [method, path, body])
    .filter((entry) => !/get_state|user\/status/.test(JSON.stringify(entry)));
}
