import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';
import { fileURLToPath } from 'node:url';
import type { Language } from '../cloud/language.ts';

export interface LocalCloud {
  url: string;
  /** Address of the test controls, when they were asked for. */
  control: string | null;
  /** Settles when the process has ended, by itself or by `stop`. */
  ended: Promise<void>;
  stop(): Promise<void>;
}

export interface LocalCloudOptions {
  /** Folder of the built app that it serves. */
  app?: string;
  host?: string;
  /** 0 takes a free one. */
  port: number;
  controls?: boolean;
  /** Readings drift, as they do in a real home. */
  lively?: boolean;
  /** In which the seeded homes are named, unless SEED_LANGUAGE says otherwise; English without it. */
  language?: Language;
}

const MAIN = fileURLToPath(new URL('../cloud/main.ts', import.meta.url));

/** Starts the local cloud as a process of its own and answers when it listens. */
export async function startLocalCloud(options: LocalCloudOptions): Promise<LocalCloud> {
  const child = spawn(process.execPath, [MAIN], {
    // The last channel closes when this program ends, however that happens: then the cloud ends as well.
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    env: {
      SEED_LANGUAGE: options.language,
      ...process.env,
      APP: options.app ?? '',
      HOST: options.host ?? '127.0.0.1',
      PORT: String(options.port),
      ...(options.controls ? { CONTROL_PORT: '0' } : {}),
      ...(options.lively ? { LIVELY: '1' } : {}),
    },
  });
  const [output, errors] = [child.stdout!, child.stderr!];
  let complaints = '';
  errors.setEncoding('utf8').on('data', (text: string) => (complaints += text));
  const ended = once(child, 'exit').then(() => undefined);

  const ready = await Promise.race([
    once(createInterface({ input: output }), 'line').then(([line]) => String(line)),
    ended,
  ]);
  if (ready === undefined) {
    throw new Error(
      complaints.includes('EADDRINUSE')
        ? `Port ${options.port} is in use. Choose another one with PORT=<number>.`
        : `The local cloud did not start.\n${complaints.trim()}`,
    );
  }
  errors.pipe(process.stderr);
  const { url, control }: { url: string; control: string | null } = JSON.parse(ready);
  return {
    url,
    control,
    ended,
    async stop() {
      child.kill('SIGTERM');
      await ended;
    },
  };
}
