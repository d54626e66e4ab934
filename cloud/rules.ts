import { flag, record, text, whole } from './fields.ts';
import { invalid } from './replies.ts';
import type { Answer } from './replies.ts';

/** How matching requests are answered instead of, or after, the usual way. */
export interface Rule {
  id: number;
  method: string | null;
  segments: readonly string[];
  /** How often it still applies. */
  left: number;
  delayMs: number;
  /** Settles when the rule is removed; null when nothing is held. */
  held: Promise<void> | null;
  release: () => void;
  answer: Answer | null;
  drop: boolean;
  apply: boolean;
}

export interface Rules {
  add(fields: unknown): number;
  /** Takes one of the rule's times. */
  match(method: string, path: string): Rule | null;
  /** Lets held requests go; without an id, of all rules. */
  remove(id?: number): void;
}

const KNOWN = ['method', 'path', 'times', 'delayMs', 'hold', 'status', 'headers', 'body'];

export function createRules(): Rules {
  let rules: Rule[] = [];
  let last = 0;
  return {
    add(fields) {
      const rule = readRule(fields, ++last);
      rules.unshift(rule);
      return rule.id;
    },
    match(method, path) {
      const segments = segmentsOf(path);
      const rule = rules.find((entry) => applies(entry, method, segments));
      if (rule) rule.left--;
      return rule ?? null;
    },
    remove(id) {
      const [gone, kept] = [[] as Rule[], [] as Rule[]];
      for (const rule of rules) (id === undefined || rule.id === id ? gone : kept).push(rule);
      rules = kept;
      for (const rule of gone) rule.release();
    },
  };
}

function applies(rule: Rule, method: string, segments: readonly string[]): boolean {
  return (
    rule.left > 0 &&
    (rule.method === null || rule.method === method) &&
    rule.segments.length === segments.length &&
    rule.segments.every((part, at) => part === '*' || part === segments[at])
  );
}

export function segmentsOf(path: string): string[] {
  return path.replace(/^\/|\/$/g, '').split('/');
}

function readRule(value: unknown, id: number): Rule {
  const fields = record(value, 'A rule');
  const strange = Object.keys(fields).find((key) => ![...KNOWN, 'drop', 'apply'].includes(key));
  if (strange) throw invalid(`A rule has no ${strange}.`);
  const path = text(fields, 'path', 1);
  if (path.startsWith('ap/') && segmentsOf(path)[2] !== 'api') {
    throw invalid('Access points are ap/{product}/api/…');
  }
  const { promise, resolve } = Promise.withResolvers<void>();
  return {
    id,
    method: 'method' in fields ? text(fields, 'method', 1).toUpperCase() : null,
    segments: segmentsOf(path),
    left: 'times' in fields ? whole(fields, 'times', 1, 1e9) : Infinity,
    delayMs: 'delayMs' in fields ? whole(fields, 'delayMs', 0, 3_600_000) : 0,
    held: 'hold' in fields && flag(fields, 'hold') ? promise : null,
    release: resolve,
    answer: readAnswer(fields),
    drop: 'drop' in fields && flag(fields, 'drop'),
    apply: 'apply' in fields && flag(fields, 'apply'),
  };
}

function readAnswer(fields: Readonly<Record<string, unknown>>): Rule['answer'] {
  if (!('status' in fields)) {
    if ('body' in fields || 'headers' in fields) throw invalid('body and headers need a status.');
    return null;
  }
  const headers: Record<string, string> = {};
  for (const key of Object.keys(record(fields.headers ?? {}, 'headers'))) {
    headers[key] = text(record(fields.headers, 'headers'), key, 0, 4000);
  }
  const status = whole(fields, 'status', 200, 599);
  if (status === 401 && fields.body !== null) headers['WWW-Authenticate'] ??= 'Token';
  const usual = status < 400 ? {} : { error: `The service answered ${status}.` };
  const body = 'body' in fields ? (fields.body ?? undefined) : usual;
  return { status, headers, body };
}
