import { describe, expect, it, vi } from 'vitest';
import { createSessionController } from '../session/createSessionController';
import type { Send } from './http';
import type { ApiRequestOptions, ApiResponse } from './response';
import { installSessionBoundary, rejectsSession } from './sessionBoundary';

interface Sent {
  path: string;
  options: ApiRequestOptions;
  answer: (reply: ApiResponse) => void;
}

/** A signed-in session and a service that answers when the test says so. */
async function open() {
  const nothing = async () => undefined;
  const session = createSessionController({
    readToken: nothing,
    writeToken: nothing,
    removeToken: nothing,
    isRevoked: nothing,
    markRevoked: nothing,
    clearRevoked: nothing,
    clearFamily: nothing,
  });
  await session.signIn('secret', 0);
  const sent: Sent[] = [];
  const send: Send = (_method, path, _body, options = {}) =>
    new Promise((resolve) => {
      options.signal?.addEventListener('abort', () =>
        resolve({ ok: false, status: null, problem: 'CANCEL_ERROR', data: null }),
      );
      sent.push({ path, options, answer: resolve });
    });
  return { session, sent, call: installSessionBoundary(send, session) };
}

const DROPPED = { ok: false, cancelled: true, stale: true, problem: 'CANCEL_ERROR', data: null };

it.each([
  ['family/list', 'Token secret'],
  ['user/status', 'Token secret'],
  ['company/detail', 'Token secret'],
  ['company/detail/ORIVAN?lang=fa', undefined],
  ['/country/list/', undefined],
])('sends %s with the authorisation %s', async (path, authorization) => {
  const { sent, call } = await open();
  void call('get', path, undefined, { headers: { AUTHORIZATION: 'forged', Accept: 'any' } });
  expect(sent[0]?.options.headers).toEqual({
    Accept: 'any',
    ...(authorization && { Authorization: authorization }),
  });
});

it('never sends what has no session, another session or no caller any more', async () => {
  const { session, sent, call } = await open();
  const { generation } = session.getSnapshot();
  const stamp = { ...DROPPED, sessionGeneration: generation };
  const aborted = AbortSignal.abort();
  expect(await call('get', 'a', undefined, { sessionGeneration: 0 })).toMatchObject(stamp);
  expect(await call('get', 'a', undefined, { signal: aborted })).toMatchObject(stamp);
  await session.signOut();
  expect(await call('get', 'a')).toMatchObject(DROPPED);
  expect(sent).toEqual([]);
});

describe('a session change', () => {
  it('drops every answer of the old session, but neither what is public nor the sign-out', async () => {
    const { session, sent, call } = await open();
    const sessionGeneration = session.getSnapshot().generation;
    const own = call('get', 'family/list');
    const shared = call('post', 'user/signup');
    const headers = { Authorization: 'Token secret' };
    const signOut = call('post', 'user/logout', { token: 'secret' }, { headers });
    void session.signOut();
    expect(await own).toMatchObject({ ...DROPPED, sessionGeneration });
    expect(sent[2]?.options).toEqual({ headers });
    sent.slice(1).forEach(({ answer }) => answer({ ok: true, data: {} }));
    expect(await shared).toEqual({ ok: true, data: {}, sessionGeneration });
    expect(await signOut).toEqual({ ok: true, data: {} });
  });

  it('within one generation disturbs nothing', async () => {
    const { session, sent, call } = await open();
    const reply = call('get', 'family/list');
    await session.signIn('', session.getSnapshot().generation);
    sent[0]?.answer({ ok: true, data: [1] });
    expect(await reply).toMatchObject({ ok: true, data: [1] });
  });
});

it('ends the session once when the service refuses its token', async () => {
  const { session, sent, call } = await open();
  const expire = vi.spyOn(session, 'expire');
  const refused = {
    ok: false,
    status: 401,
    problem: 'CLIENT_ERROR',
    data: { error: 'x' },
  } as const;
  const open401 = call('get', 'country/list');
  sent[0]?.answer(refused);
  expect(await open401).toMatchObject(refused);

  const replies = [call('get', 'family/list'), call('get', 'user/info')];
  sent[1]?.answer(refused);
  sent[2]?.answer(refused);
  const [first, second] = await Promise.all(replies);
  expect(first).toMatchObject({ ...DROPPED, status: 401, sessionExpired: true });
  expect(second).toMatchObject(DROPPED);
  expect(session.getSnapshot()).toMatchObject({ status: 'unauthenticated', notice: 'expired' });
  expect(expire).toHaveBeenCalledTimes(1);
});

const bare = { method: 'post', data: '', headers: {} } as const;

it.each([
  [401, 'family/list', bare, true],
  [403, 'family/list', bare, false],
  [403, 'user/status', bare, true],
  [500, 'user/status', bare, false],
  [401, 'registration/0', bare, false],
  [401, 'registration/0', { ...bare, data: null }, false],
  [401, 'registration/0', { ...bare, method: 'get' }, true],
  [401, 'registration/0', { ...bare, data: {} }, true],
  [401, 'registration/0', { ...bare, headers: { 'WWW-Authenticate': 'Token' } }, true],
] as const)('%d on %s with %j ends the session: %s', (status, path, answer, ends) => {
  expect(rejectsSession(status, path, answer)).toBe(ends);
});
