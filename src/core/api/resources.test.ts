import { describe, expect, it } from 'vitest';
import { i18n } from '../../i18n/i18n';
import { policyDenied } from '../panel/policy';
import { createApiBinding } from './apiBinding';
import { createApiResource } from './apiResource';
import type { ApiFailure, ApiRequestOptions, ApiResponse } from './response';

interface Asked {
  args: unknown[];
  signal: AbortSignal | undefined;
  answer: (reply: ApiResponse) => void;
  fail: (exception: Error) => void;
}

/** An endpoint that answers when the test says so, and reports an abort as cancelled. */
function createEndpoint() {
  const asked: Asked[] = [];
  const endpoint = (...args: [page?: number, options?: ApiRequestOptions]) =>
    new Promise<ApiResponse>((answer, fail) => {
      const options = args.at(-1);
      const signal = typeof options === 'object' ? options.signal : undefined;
      signal?.addEventListener('abort', () => answer(CANCELLED));
      asked.push({ args: args.slice(0, -1), signal, answer, fail });
    });
  return { asked, endpoint };
}

const CANCELLED: ApiResponse = {
  ok: false,
  cancelled: true,
  stale: true,
  problem: 'CANCEL_ERROR',
  data: null,
};

const failure = (status: number | null, data: unknown = null): ApiFailure => ({
  ok: false,
  status,
  problem: status === null ? 'NETWORK_ERROR' : 'CLIENT_ERROR',
  data,
});

const isList = (data: unknown): data is number[] => Array.isArray(data);

i18n.locale = 'en';

describe('a call by a screen', () => {
  it.each([
    [failure(429, { error: 'Own text' }), 'Too many attempts. Try again in a moment.'],
    [failure(400, { error: 'Own text', pk: 1 }), 'Own text'],
    [failure(400, { error: { phone: ['wrong'] } }), 'An error has occurred.'],
    [failure(400, { error: ' ' }), 'An error has occurred.'],
    [failure(400, '<html>'), 'An error has occurred.'],
    [failure(403), 'You don’t have permission to view this information.'],
    [failure(403, { error: 'Own text' }), 'Own text'],
    [failure(null), 'Communication was not established.'],
  ])('that fails with %j says "%s"', async (reply, text) => {
    const { asked, endpoint } = createEndpoint();
    const binding = createApiBinding(endpoint);
    const request = binding.request(1);
    expect(binding.getSnapshot().loading).toBe(true);
    asked[0]?.answer(reply);
    expect(await request).toMatchObject({ ok: false, status: reply.status, data: { error: text } });
    expect(binding.getSnapshot()).toMatchObject({
      error: true,
      errorMessage: text,
      loading: false,
      data: { error: text },
    });
  });

  it('that throws is a failure like any other', async () => {
    const { asked, endpoint } = createEndpoint();
    const binding = createApiBinding(endpoint);
    const request = binding.request();
    asked[0]?.fail(new Error('UNSUPPORTED_BACKEND_APP_VERSION'));
    expect(await request).toMatchObject({ ok: false, status: null, problem: 'CLIENT_ERROR' });
  });

  it('gives way to a newer one, and ends with the screen', async () => {
    const { asked, endpoint } = createEndpoint();
    const binding = createApiBinding(endpoint);
    const leave = binding.attach();
    const first = binding.request(1);
    const second = binding.request(2);
    expect(await first).toMatchObject({ ok: false, cancelled: true, stale: true });
    expect(binding.getSnapshot()).toMatchObject({ loading: true, error: false });
    asked[1]?.answer({ ok: true, data: 'second' });
    await second;
    const third = binding.request(3);
    leave();
    asked[2]?.answer({ ok: true, data: 'third' });
    expect(await third).toMatchObject({ cancelled: true });
    expect(await binding.request(4)).toMatchObject({ cancelled: true });
    expect(asked).toHaveLength(3);
    expect(binding.getSnapshot()).toMatchObject({ data: 'second', error: false, loading: false });
    binding.attach();
    const again = binding.request(5);
    asked[3]?.answer({ ok: true, data: 'fifth' });
    expect(await again).toMatchObject({ ok: true, data: 'fifth' });
  });

  it('that the session dropped ends quietly', async () => {
    const { asked, endpoint } = createEndpoint();
    const binding = createApiBinding(endpoint);
    const request = binding.request();
    asked[0]?.answer(CANCELLED);
    expect(await request).toMatchObject({ cancelled: true });
    expect(binding.getSnapshot()).toMatchObject({ data: [], error: false, loading: false });
  });

  it('goes to the latest endpoint, and leaves nothing after a reset', async () => {
    const binding = createApiBinding(async () => ({ ok: true, data: 'old' }));
    binding.configure(async () => ({ ok: true, data: 'new' }));
    expect(await binding.request()).toMatchObject({ data: 'new' });
    const late = binding.request();
    binding.reset();
    expect(await late).toMatchObject({ cancelled: true });
    expect(binding.getSnapshot()).toMatchObject({ data: [], loading: false });
  });
});

describe('a resource', () => {
  function open() {
    const { asked, endpoint } = createEndpoint();
    const session = { generation: 1 };
    const resource = createApiResource(endpoint, { validate: isList }, () => session.generation);
    const answer = async (reply: ApiResponse, request = resource.request(5)) => {
      asked.at(-1)?.answer(reply);
      const { ok, problem } = await request;
      return [ok || problem, resource.getSnapshot().status];
    };
    return { asked, session, resource, answer };
  }

  it('shows how its first request ends', async () => {
    expect(await open().answer({ ok: true, data: [1] })).toEqual([true, 'content']);
    expect(await open().answer({ ok: true, data: [] })).toEqual([true, 'empty']);
    expect(await open().answer({ ok: true, data: {} })).toEqual(['INVALID_RESPONSE', 'error']);
    expect(await open().answer(failure(500))).toEqual(['CLIENT_ERROR', 'error']);
    expect(await open().answer(failure(403))).toEqual(['CLIENT_ERROR', 'permission']);
    expect(await open().answer(CANCELLED)).toEqual(['CANCEL_ERROR', 'idle']);
  });

  it('keeps its content through failures, with the text beside it', async () => {
    const { resource, answer } = open();
    await answer({ ok: true, data: [1] });
    const refresh = resource.request(5);
    expect(resource.getSnapshot().status).toBe('refreshing');
    expect(await answer(failure(null), refresh)).toEqual(['NETWORK_ERROR', 'content']);
    expect(resource.getSnapshot()).toMatchObject({
      data: [1],
      errorMessage: 'Communication was not established.',
    });
    expect(await answer({ ok: true, data: 'broken' })).toEqual(['INVALID_RESPONSE', 'content']);
    const abandoned = resource.request(6);
    resource.cancel();
    expect(await abandoned).toMatchObject({ cancelled: true });
    expect(resource.getSnapshot()).toEqual({ data: [1], status: 'content', errorMessage: null });
  });

  it('repeats its last request, and after a reset asks without arguments', async () => {
    const { asked, resource } = open();
    void resource.request(5);
    void resource.retry();
    resource.reset();
    expect(resource.getSnapshot()).toEqual({ data: null, status: 'idle', errorMessage: null });
    void resource.retry();
    expect(asked.map(({ args }) => args)).toEqual([[5], [5], []]);
  });

  it('asks again when a session change cancelled it, and once for each change', async () => {
    const { asked, session, resource } = open();
    const request = resource.request(5);
    session.generation = 2;
    asked[0]?.answer(CANCELLED);
    await expect.poll(() => asked.length).toBe(2);
    expect(resource.getSnapshot().status).toBe('loading');
    asked[1]?.answer({ ok: true, data: [1] });
    expect(await request).toMatchObject({ ok: true, data: [1] });

    const onPanel = resource.request(5);
    session.generation = 3;
    asked[2]?.answer(policyDenied('stale-owner'));
    await expect.poll(() => asked.length).toBe(4);
    asked[3]?.answer({ ok: true, data: [2] });
    expect(await onPanel).toMatchObject({ ok: true, data: [2] });

    const hopeless = resource.request(5);
    session.generation = 4;
    asked[4]?.answer(CANCELLED);
    await expect.poll(() => asked.length).toBe(6);
    asked[5]?.answer(CANCELLED);
    expect(await hopeless).toMatchObject({ cancelled: true });
    expect(asked).toHaveLength(6);
  });

  it('does not ask again for a screen that is gone', async () => {
    const { asked, session, resource } = open();
    const leave = resource.attach();
    const request = resource.request(5);
    session.generation = 2;
    leave();
    expect(await request).toMatchObject({ cancelled: true });
    expect(asked).toHaveLength(1);
  });
});
