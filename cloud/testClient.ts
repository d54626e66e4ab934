import { afterAll } from 'vitest';
import { WebSocket } from 'ws';
import type { CloudSettings } from './cloud.ts';
import { asRecord, readJson, writeJson } from './json.ts';
import { startCloud } from './server.ts';
import type { RunningCloud } from './server.ts';

// Talks to the service as the app does: over HTTP and the websocket.

/** A service for the tests of one file, with its test controls. */
export async function openCloud(settings: Partial<CloudSettings> = {}): Promise<RunningCloud> {
  const cloud = await startCloud({ controlPort: 0, ...settings });
  afterAll(() => cloud.close());
  return cloud;
}

export interface Reply {
  status: number;
  headers: Headers;
  body: unknown;
}

export interface Sent {
  token?: string;
  json?: unknown;
  form?: Record<string, string | Blob>;
  headers?: Record<string, string>;
}

export async function ask(
  cloud: RunningCloud,
  method: string,
  path: string,
  { token, json, form, headers }: Sent = {},
): Promise<Reply> {
  const address = path.startsWith('/') ? path : `/backend/main_app/api/${path}`;
  const parts = new FormData();
  for (const [name, value] of Object.entries(form ?? {})) {
    if (typeof value === 'string') parts.append(name, value);
    else parts.append(name, value, 'file.bin');
  }
  const response = await fetch(cloud.url + address, {
    method,
    headers: {
      ...(token && { Authorization: `Token ${token}` }),
      ...(json !== undefined && { 'Content-Type': 'application/json' }),
      ...headers,
    },
    body: form ? parts : json === undefined ? null : writeJson(json),
  });
  const text = await response.text();
  const isJson = response.headers.get('content-type')?.startsWith('application/json');
  return {
    status: response.status,
    headers: response.headers,
    body: isJson ? readJson(text) : text,
  };
}

/** A test control; fails loudly when the control refuses. */
export async function control(
  cloud: RunningCloud,
  method: string,
  path: string,
  json?: unknown,
): Promise<unknown> {
  const response = await fetch(cloud.control + path, {
    method,
    body: json === undefined ? null : writeJson(json),
  });
  const text = await response.text();
  if (!response.ok) throw new Error(`${method} ${path}: ${text}`);
  return readJson(text);
}

const APP = { app_id: 'test', device_name: 'Test', app_version: 5.76, platform: 'android' };

export const OWNER = { phone_number: '7700900101', password: 'owner-pass', country: 1 };
export const MEMBER = { phone_number: '7700900102', password: 'member-pass', country: 1 };

export async function signIn(cloud: RunningCloud, who: object): Promise<string> {
  const { status, body } = await ask(cloud, 'POST', 'user/login', { json: { ...who, ...APP } });
  if (status !== 200) throw new Error(`Signing in gave ${status}`);
  return String(part(body, 'token'));
}

/** A new user without a home. */
export async function signUp(cloud: RunningCloud, phone = '7700900500'): Promise<string> {
  const contact = { phone_number: phone, country: 1, reason: 1 };
  await ask(cloud, 'POST', 'v1/code/send/ORIVAN', { json: contact });
  const person = { code: '123456', password: 'fresh', first_name: 'New', last_name: 'Person' };
  const { body } = await ask(cloud, 'POST', 'user/signup', {
    json: { ...contact, ...person, ...APP },
  });
  return String(part(body, 'token'));
}

/** What stands at this place of a JSON value. */
export function part(value: unknown, ...path: (string | number)[]): unknown {
  return path.reduce<unknown>(
    (inner, key) => (Array.isArray(inner) ? inner[Number(key)] : asRecord(inner)?.[key]),
    value,
  );
}

export interface Line {
  send(frame: unknown): void;
  /** The next frame of this command that was not read before. */
  next(command: string): Promise<unknown>;
  /** Frames that came and were not read yet. */
  unread(): unknown[];
  /** Settles with the close code. */
  closed: Promise<number>;
  close(): void;
}

export async function openLine(cloud: RunningCloud, token: string): Promise<Line> {
  const socket = new WebSocket(
    `${cloud.url.replace('http', 'ws')}/backend/ws/main_app/ws/user/?id=${encodeURIComponent(token)}`,
  );
  const frames: unknown[] = [];
  let wake = () => {};
  socket.on('message', (data: Buffer) => {
    frames.push(readJson(data.toString()));
    wake();
  });
  const closed = new Promise<number>((resolve) => {
    socket.on('close', resolve);
  });
  await new Promise((resolve, reject) => {
    socket.on('open', resolve);
    socket.on('error', reject);
  });
  return {
    send: (frame) => socket.send(typeof frame === 'string' ? frame : writeJson(frame)),
    async next(command) {
      for (;;) {
        const at = frames.findIndex((frame) => part(frame, 'command') === command);
        if (at >= 0) return frames.splice(0, at + 1).at(-1);
        await new Promise<void>((resolve) => {
          wake = resolve;
        });
      }
    },
    unread: () => frames.splice(0),
    closed,
    close: () => socket.close(),
  };
}
