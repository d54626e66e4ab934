import type { IncomingMessage } from 'node:http';
import { findRoute } from './api.ts';
import type { Route, RouteMatch } from './api.ts';
import {
  MAX_ANONYMOUS_BYTES,
  MAX_BYTES,
  readBody,
  readFormFields,
  readJsonFields,
} from './body.ts';
import type { Cloud } from './cloud.ts';
import type { Fields } from './fields.ts';
import { presentable } from './journal.ts';
import type { JournalEntry } from './journal.ts';
import type { Session } from './records.ts';
import { inPreferredLanguage } from './persian/answers.ts';
import { HangUp, Refusal, invalid, missing, signedOut } from './replies.ts';
import type { Answer } from './replies.ts';
import { segmentsOf } from './rules.ts';
import type { Rule } from './rules.ts';

interface Target {
  routes: readonly Route[];
  /** The path as rules and the journal write it. */
  path: string;
  query: URLSearchParams;
}

/** Null cuts the connection. */
export async function answerRequest(
  cloud: Cloud,
  request: IncomingMessage,
  target: Target,
): Promise<Answer | null> {
  const method = request.method ?? '';
  const match = findRoute(target.routes, method, segmentsOf(target.path));
  // A damaged body is refused only after the caller's right to ask at all.
  const body = await readFields(cloud, request, match).catch((error: unknown) =>
    error instanceof Refusal ? error : invalid('The request broke off.'),
  );
  const entry = noteRequest(cloud, request, target, body);
  const answer = await underRules(cloud, request, target.path, () =>
    perform(cloud, request, match, { query: target.query, body }),
  );
  if (!answer) return null;
  entry.status = answer.status;
  return inPreferredLanguage(request.headers['accept-language'], answer);
}

async function readFields(
  cloud: Cloud,
  request: IncomingMessage,
  match: RouteMatch | null,
): Promise<Fields> {
  const type = request.headers['content-type'];
  const most = sessionOf(cloud, request) ? MAX_BYTES : MAX_ANONYMOUS_BYTES;
  const bytes = await readBody(request, most);
  return match?.route.form ? readFormFields(bytes, type) : readJsonFields(bytes, type);
}

function perform(
  cloud: Cloud,
  request: IncomingMessage,
  match: RouteMatch | null,
  sent: { query: URLSearchParams; body: Fields | Refusal },
): Answer | null {
  try {
    if (!match) throw missing('The service does not know this address.');
    const { route, pk, word } = match;
    const call = { cloud, origin: originOf(cloud, request), pk, word, query: sent.query };
    if (route.open) return success(route.answer({ ...call, fields: contentOf(sent.body) }));
    const session = sessionOf(cloud, request);
    if (!session) throw signedOut();
    session.lastOnline = cloud.clock.now();
    const { user } = session;
    return success(route.answer({ ...call, fields: contentOf(sent.body), session, user }));
  } catch (error) {
    if (error instanceof HangUp) return null;
    if (error instanceof Refusal) return error.answer;
    console.error('A request failed', error);
    return { status: 500, body: { error: 'The service has a fault.' } };
  }
}

function contentOf(body: Fields | Refusal): Fields {
  if (body instanceof Refusal) throw body;
  return body;
}

function success(body: unknown): Answer {
  return { status: 200, body: body === undefined ? {} : body };
}

/** Carries the request out, unless a rule of the tests says otherwise. */
async function underRules(
  cloud: Cloud,
  request: IncomingMessage,
  path: string,
  carryOut: () => Answer | null,
): Promise<Answer | null> {
  const rule = cloud.rules.match(request.method ?? '', path);
  if (!rule) return carryOut();
  const done = rule.apply ? carryOut() : null;
  await patience(rule);
  // Whoever left in the meantime does not want it any more.
  if (rule.drop || request.socket.destroyed) return null;
  return rule.answer ?? (rule.apply ? done : carryOut());
}

async function patience(rule: Rule) {
  if (rule.delayMs > 0) await new Promise((resolve) => setTimeout(resolve, rule.delayMs));
  await rule.held;
  // One turn, so that a client that left just before shows as gone.
  await new Promise(setImmediate);
}

function sessionOf(cloud: Cloud, request: IncomingMessage): Session | undefined {
  const token = /^Token (\S+)$/.exec(request.headers.authorization ?? '')?.[1];
  return token === undefined ? undefined : cloud.world.tokens.get(token);
}

const HOST = /^[\w.-]+(:\d+)?$|^\[[\da-f:.]+\](:\d+)?$/i;

function originOf(cloud: Cloud, request: IncomingMessage): string {
  const host = request.headers.host ?? '';
  return `http://${HOST.test(host) ? host : `${cloud.settings.host}:${cloud.settings.port}`}`;
}

function noteRequest(
  cloud: Cloud,
  request: IncomingMessage,
  { path, query }: Target,
  body: Fields | Refusal,
): Partial<JournalEntry> {
  if (cloud.settings.controlPort === null) return {};
  const session = sessionOf(cloud, request);
  const headers: Record<string, string> = {};
  for (const [name, value] of Object.entries(request.headers)) headers[name] = String(value);
  if (headers.authorization) {
    headers.authorization = session ? `session ${session.pk}` : 'unknown session';
  }
  return cloud.journal.add({
    kind: 'request',
    user: session?.user.pk ?? null,
    session: session?.pk ?? null,
    method: request.method,
    path: path.replace(/\/$/, ''),
    query: presentable(Object.fromEntries(query)),
    headers,
    body: body instanceof Refusal ? null : presentable(body),
  });
}
