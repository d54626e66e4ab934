import { createServer } from 'node:http';
import type { Server } from 'node:http';
import { createClock } from './clock.ts';
import type { Cloud, CloudSettings } from './cloud.ts';
import { serveControl } from './control.ts';
import { takeFrame } from './frames.ts';
import { serve } from './http.ts';
import { createJournal } from './journal.ts';
import { createRules } from './rules.ts';
import { noticeChange, startScenes } from './scenes.ts';
import { seedWorld } from './seed.ts';
import { createSockets } from './sockets.ts';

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
  lively: false,
};

export async function startCloud(settings: Partial<CloudSettings> = {}): Promise<RunningCloud> {
  const cloud = createCloud({ ...USUAL, ...settings });
  const { host, port, controlPort } = cloud.settings;
  const main = createServer((request, response) => {
    serve(cloud, request, response).catch((error: unknown) => {
      console.error('An answer failed', error);
      response.destroy();
    });
  });
  main.on('upgrade', (request, stream, head) => cloud.sockets.upgrade(request, stream, head));
  const url = await listen(main, host, port);

  const controls =
    controlPort === null
      ? null
      : createServer((request, response) => {
          serveControl(cloud, request, response).catch((error: unknown) => {
            console.error('A test control failed', error);
            response.destroy();
          });
        });
  const control = controls && (await listen(controls, '127.0.0.1', controlPort ?? 0));

  return {
    url,
    control,
    async close() {
      cloud.clock.reset();
      cloud.rules.remove();
      cloud.sockets.close(1001);
      await Promise.all([stop(main), controls && stop(controls)]);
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
    world: seedWorld(),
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
  startScenes(cloud);
  return cloud;
}

function listen(server: Server, host: string, port: number): Promise<string> {
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, host, () => {
      const address = server.address();
      const name = host.includes(':') ? `[${host}]` : host === '0.0.0.0' ? '127.0.0.1' : host;
      resolve(`http://${name}:${typeof address === 'object' ? address?.port : port}`);
    });
  });
}

function stop(server: Server): Promise<void> {
  return new Promise((resolve) => {
    server.close(() => resolve());
    server.closeIdleConnections();
    // Requests still in work get a moment to end.
    setTimeout(() => server.closeAllConnections(), 200).unref();
  });
}
