import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join } from 'node:path';
import type { Cloud } from './cloud.ts';
import { readServedFile } from './files.ts';
import { writeJson } from './json.ts';
import { missing } from './replies.ts';
import type { Answer } from './replies.ts';
import { answerRequest } from './requests.ts';
import { ACCESS_POINT_ROUTES } from './rest/registration.ts';
import { ROUTES } from './rest/routes.ts';

const API = '/backend/main_app/api/';
const MEDIA = '/media/';
const MEDIA_FOLDER = join(import.meta.dirname, 'media');

const ALWAYS = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Expose-Headers': 'WWW-Authenticate',
  'Cache-Control': 'no-store',
  'X-Content-Type-Options': 'nosniff',
};
const PREFLIGHT = {
  'Access-Control-Allow-Headers': 'Authorization, Content-Type',
  'Access-Control-Allow-Methods': 'GET, HEAD, POST, PUT, DELETE, OPTIONS',
  'Access-Control-Max-Age': '600',
};

export async function serve(cloud: Cloud, request: IncomingMessage, response: ServerResponse) {
  for (const [name, value] of Object.entries(ALWAYS)) response.setHeader(name, value);
  const answer = await answerFor(cloud, request);
  if (answer) send(response, answer);
  else response.destroy();
}

/** Null cuts the connection. */
async function answerFor(cloud: Cloud, request: IncomingMessage): Promise<Answer | null> {
  if (request.method === 'OPTIONS') return { status: 204, headers: PREFLIGHT, body: undefined };
  const url = URL.parse(request.url ?? '', 'http://service');
  if (url?.pathname.startsWith(API)) {
    const path = url.pathname.slice(API.length);
    return answerRequest(cloud, request, { routes: ROUTES, path, query: url.searchParams });
  }
  if (url?.pathname.startsWith('/ap/')) {
    const path = url.pathname.slice(1);
    const query = url.searchParams;
    return answerRequest(cloud, request, { routes: ACCESS_POINT_ROUTES, path, query });
  }
  return answerFile(cloud, request.method ?? '', url?.pathname ?? '');
}

function send(response: ServerResponse, { status, headers, body }: Answer) {
  const isFile = Buffer.isBuffer(body);
  const bytes = isFile || body === undefined ? body : Buffer.from(writeJson(body));
  if (bytes && !isFile) response.setHeader('Content-Type', 'application/json; charset=utf-8');
  if (bytes) response.setHeader('Content-Length', bytes.length);
  response.writeHead(status, headers);
  response.end(response.req.method === 'HEAD' ? undefined : bytes);
}

async function answerFile(cloud: Cloud, method: string, path: string): Promise<Answer> {
  const nothing = missing('There is no such page.').answer;
  if (method !== 'GET' && method !== 'HEAD') return nothing;
  if (path === '/health') return { status: 200, body: {} };
  const file = path.startsWith(MEDIA)
    ? await picture(cloud, path.slice(MEDIA.length))
    : await appFile(cloud.settings.app, path);
  if (!file) return nothing;
  return { status: 200, headers: { 'Content-Type': file.type }, body: file.bytes };
}

async function picture(cloud: Cloud, name: string) {
  return cloud.world.pictures.get(name) ?? (await readServedFile(MEDIA_FOLDER, name));
}

async function appFile(folder: string | null, path: string) {
  if (folder === null || /^\/(backend|ap)(\/|$)/.test(path)) return null;
  const found = path === '/' ? null : await readServedFile(folder, path);
  return found ?? (extname(path) ? null : await readServedFile(folder, 'index.html'));
}
