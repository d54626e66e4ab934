import { isFile } from './fields.ts';

export interface JournalEntry {
  n: number;
  /** The real time, whatever the tests' clock says, to the millisecond. */
  at: string;
  kind: 'request' | 'received' | 'sent' | 'open' | 'close';
  user: number | null;
  session: number | null;
  method?: string;
  path?: string;
  query?: unknown;
  headers?: Record<string, string>;
  status?: number;
  body?: unknown;
  code?: number;
  ignored?: string;
}

/** What went over the wire, for tests. Holds no token and no password. */
export interface Journal {
  /** The entry may be completed later, when the request is answered. */
  add(entry: Omit<JournalEntry, 'n' | 'at'>): JournalEntry;
  read(after: number): { last: number; entries: JournalEntry[] };
  clear(): void;
}

const KEPT = 2000;

export function createJournal(): Journal {
  let entries: JournalEntry[] = [];
  let last = 0;
  return {
    add(fields) {
      const entry: JournalEntry = { n: ++last, at: new Date().toISOString(), ...fields };
      entries.push(entry);
      // Cut in large steps: dropping one at a time would move the whole list each time.
      if (entries.length >= KEPT * 2) entries = entries.slice(-KEPT);
      return entry;
    },
    read: (after) => ({ last, entries: entries.slice(-KEPT).filter((entry) => entry.n > after) }),
    clear() {
      entries = [];
    },
  };
}

const SECRET = /password|token/i;

/** A copy that may be shown: secrets hidden, files named by their size. */
export function presentable(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(presentable);
  if (isFile(value)) return { file: value.name, type: value.type, size: value.bytes.length };
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(
    Object.entries(value).map(([key, item]) => [
      key,
      SECRET.test(key) ? '(hidden)' : presentable(item),
    ]),
  );
}
