import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { createTransport } from './http';

type Answer = (response: ServerResponse, request: IncomingMessage) => void;

const answers: Record<string, Answer> = {
  '/api/exact': (response) =>
    response.end('{"version":18446744073709551615,"safe":9007199254740991}'),
  '/api/text': (response) => response.end('<html>'),
  '/api/nothing': (response) => response.end(),
  '/api/refused': (response) => response.writeHead(404).end('{"error":"gone"}'),
  '/api/broken': (response) => response.writeHead(503).end('{}'),
  '/api/stalls': (response) => response.write('{"half":'),
  '/api/silent': () => undefined,
  '/api/echo': (response, request) => {
    const parts: Buffer[] = [];
    request.on('data', (part: Buffer) => parts.push(part));
    request.on('end', () => {
      const { method, url, headers } = request;
      const body = Buffer.concat(parts).toString();
      response.end(JSON.stringify({ method, url, type: headers['content-type'], body }));
    });
  },
};

const server = createServer((request, response) => {
  answers[request.url?.split('?')[0] ?? '']?.(response, request);
});
const isConnected = vi.fn(() => true);

let baseUrl = '';

beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const address = server.address();
  if (typeof address === 'object') baseUrl = `http://127.0.0.1:${address?.port}/api`;
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
});

afterEach(() => vi.unstubAllGlobals());

const createClient = (timeout = 5000) => createTransport({ baseUrl, timeout, isConnected });

it.each([
  ['exact', { ok: true, data: { version: '18446744073709551615', safe: 9007199254740991 } }],
  ['text', { ok: true, data: '<html>' }],
  ['nothing', { ok: true, data: '' }],
  ['refused', { ok: false, status: 404, problem: 'CLIENT_ERROR', data: { error: 'gone' } }],
  ['broken', { ok: false, status: 503, problem: 'SERVER_ERROR' }],
])('reads the reply "%s"', async (path, reply) => {
  expect(await createClient()('get', path)).toMatchObject(reply);
});

it('sends queries, JSON and forms', async () => {
  const send = createClient();
  const echo = async (...call: Parameters<typeof send>) => (await send(...call)).data;
  expect(await echo('get', '/echo', { refresh: 1 })).toMatchObject({ url: '/api/echo?refresh=1' });
  expect(await echo('patch', 'echo', { name: 'خانه' })).toMatchObject({
    method: 'PATCH',
    type: 'application/json',
    body: '{"name":"خانه"}',
  });
  const form = new FormData();
  form.append('name', 'Hall');
  expect(await echo('post', 'echo', form)).toMatchObject({
    type: expect.stringMatching(/^multipart\/form-data; boundary=/),
    body: expect.stringContaining('name="name"\r\n\r\nHall'),
  });
});

it.each(['silent', 'stalls'])('gives up on a service that is "%s"', async (path) => {
  expect(await createClient(50)('get', path)).toMatchObject({
    ok: false,
    status: null,
    problem: 'TIMEOUT_ERROR',
  });
  const caller = new AbortController();
  const reply = createClient()('get', path, undefined, { signal: caller.signal });
  setTimeout(() => caller.abort(), 20);
  expect(await reply).toMatchObject({ problem: 'CANCEL_ERROR', data: null });
});

it('tells a lost network from a lost service', async () => {
  const send = createTransport({ baseUrl: 'http://127.0.0.1:1', timeout: 5000, isConnected });
  expect(await send('get', 'any')).toMatchObject({ problem: 'CONNECTION_ERROR' });
  isConnected.mockReturnValueOnce(false);
  expect(await send('get', 'any')).toMatchObject({ problem: 'NETWORK_ERROR' });
});

/** Android's own `fetch`: however a reply ends, its text is what had come by then. */
function answerHalf(status: number, hasEnded: (signal?: AbortSignal | null) => Promise<void>) {
  vi.stubGlobal('fetch', async (_address: string, { signal }: RequestInit) => {
    const text = () => hasEnded(signal).then(() => '{"rooms":[{"pk":1');
    return Object.assign(new Response(null, { status }), { text });
  });
}

it.each([
  ['get', 200, { ok: false, status: null, problem: 'CONNECTION_ERROR', data: null }],
  // What was answered was carried out, or refused.
  ['put', 200, { ok: true, status: 200 }],
  ['get', 404, { ok: false, status: 404, problem: 'CLIENT_ERROR' }],
] as const)(
  'knows on Android what a cut reply to "%s" with %d means',
  async (method, status, reply) => {
    answerHalf(status, async () => undefined);
    expect(await createClient()(method, 'any')).toMatchObject(reply);
  },
);

it('counts no reply on Android that came too late or was called off', async () => {
  answerHalf(200, (signal) => new Promise((end) => signal?.addEventListener('abort', () => end())));
  expect(await createClient(20)('get', 'any')).toMatchObject({ problem: 'TIMEOUT_ERROR' });
  const caller = new AbortController();
  const reply = createClient()('get', 'any', undefined, { signal: caller.signal });
  setTimeout(() => caller.abort(), 20);
  expect(await reply).toMatchObject({ problem: 'CANCEL_ERROR', data: null });
});
