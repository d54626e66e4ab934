import { createServer } from 'node:http';
import type { IncomingMessage, Server, ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import { beginAnew } from './begin.ts';
import { createClock } from './clock.ts';
import type { Cloud, CloudSettings } from './cloud.ts';
import { serveControl } from './control.ts';
import { takeFrame } from './frames.ts';
import { serve } from './http.ts';
import { createJournal } from './journal.ts';
import { createRules } from './rules.ts';
import { noticeChange } from './scenes.ts';
import { createSockets } from './sockets.ts';
import { emptyWorld } from './world.ts';

export interface RunningCloud {
  url: string;
  /** Address of the test controls, or null. */
  control: string | null;
  close(): Promise<void>;
}

const USUAL: CloudSettings = {
  host: '127.0.0.1',
  port: 0,
  brand: 'ORIVAN',
  app: null,
  controlPort: null,
  seedLanguage: 'en',
  lively: false,
};

export async function startCloud(settings: Partial<CloudSettings> = {}): Promise<RunningCloud> {
  const cloud = createCloud({ ...USUAL, ...settings });
  const { host, port, controlPort } = cloud.settings;
  const main = createServer((request, response) => answerWith(serve, cloud, request, response));
  main.on('upgrade', (request, stream, head) => cloud.sockets.upgrade(request, stream, head));
  const app = await open(main, host, port);
  const controls =
    controlPort === null
      ? null
      : await open(
          createServer((request, response) => answerWith(serveControl, cloud, request, response)),
          '127.0.0.1',
          controlPort,
        );
  return {
    url: app.url,
    control: controls?.url ?? null,
    async close() {
      cloud.clock.reset();
      cloud.rules.remove();
      cloud.sockets.close(1001);
      await Promise.all([app.stop(), controls?.stop()]);
    },
  };
}

function createCloud(settings: CloudSettings): Cloud {
  const clock = createClock();
  const journal = createJournal();
  const cloud: Cloud = {
    settings,
    clock,
    journal,
    rules: createRules(),
    world: emptyWorld(settings.seedLanguage),
    causes: new Set(),
    onChange: (installed, channel, before) => noticeChange(cloud, installed, channel, before),
    sockets: createSockets({
      sessionOf: (token) => cloud.world.tokens.get(token),
      onFrame: (connection, frame, note) => takeFrame(cloud, connection, frame, note),
      onClose: (session) => {
        session.lastOnline = clock.now();
      },
      journal: settings.controlPort === null ? null : journal,
    }),
  };
  beginAnew(cloud);
  return cloud;
}

type Handler = (cloud: Cloud, request: IncomingMessage, response: ServerResponse) => Promise<void>;

function answerWith(
  handler: Handler,
  cloud: Cloud,
  request: IncomingMessage,
  response: ServerResponse,
) {
  handler(cloud, request, response).catch((error: unknown) => {
    console.error('An answer failed', error);
    response.destroy();
  });
}

interface Opened {
  url: string;
  stop(): Promise<void>;
}

function open(server: Server, host: string, port: number): Promise<Opened> {
  const connections = new Set<Socket>();
  // After the usual 5 s a request of a busy machine would meet the closing connection.
  server.keepAliveTimeout = 60_000;
  server.on('connection', (connection) => {
    connections.add(connection);
    connection.on('close', () => connections.delete(connection));
  });
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, host, () => {
      const address = server.address();
      const used = typeof address === 'object' && address ? address.port : port;
      resolve({ url: `http://${reachable(host)}:${used}`, stop: () => stop(server, connections) });
    });
  });
}

function reachable(host: string): string {
  if (host === '0.0.0.0' || host === '::') return '127.0.0.1';
  return host.includes(':') ? `[${host}]` : host;
}

/** Connections get a moment to say goodbye. */
function stop(server: Server, connections: ReadonlySet<Socket>): Promise<void> {
  return new Promise((resolve) => {
    const cut = setTimeout(() => {
      for (const connection of connections) connection.destroy();
    }, 200);
    server.close(() => {
      clearTimeout(cut);
      resolve();
    });
    server.closeIdleConnections();
  });
}
