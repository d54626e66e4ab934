import { spawn } from 'node:child_process';

export type Environment = Record<string, string | undefined>;

export interface Finished {
  ok: boolean;
  /** Everything it wrote, errors included, in the order it came. */
  output: string;
  seconds: number;
}

interface Handling {
  /** Gets at once what the program writes. */
  show?: (text: string) => void;
  /** Milliseconds after which the program is ended. */
  timeout?: number;
}

/** Runs a program of the project to its end. What it writes goes into the answer. */
export function run(
  program: string,
  options: readonly string[],
  env: Environment = {},
  { show, timeout }: Handling = {},
): Promise<Finished> {
  const began = performance.now();
  const seconds = () => (performance.now() - began) / 1000;
  return new Promise((resolve) => {
    let output = '';
    const done = (ok: boolean) => resolve({ ok, output: output.trim(), seconds: seconds() });
    const child = spawn(program, options, {
      env: { ...process.env, FORCE_COLOR: undefined, NO_COLOR: '1', ...env },
      stdio: ['ignore', 'pipe', 'pipe'],
      timeout,
    });
    const take = (text: string) => {
      output += text;
      show?.(text);
    };
    child.stdout.setEncoding('utf8').on('data', take);
    child.stderr.setEncoding('utf8').on('data', take);
    child.on('error', (error) => {
      output += error.message;
      done(false);
    });
    child.on('close', (code, signal) => {
      if (signal) output += `\nEnded by ${signal} after ${seconds().toFixed(0)} s.`;
      done(code === 0);
    });
  });
}

/** Hands the terminal over to a program and answers its exit code. */
export function hand(
  program: string,
  options: readonly string[],
  env: Environment,
): Promise<number> {
  return new Promise((resolve, reject) => {
    const child = spawn(program, options, { env: { ...process.env, ...env }, stdio: 'inherit' });
    // Ctrl+C reaches the child as well: it ends first, and we tidy up after it.
    process.on('SIGINT', () => {});
    process.on('SIGTERM', () => child.kill('SIGTERM'));
    child.on('error', reject);
    child.on('exit', (code) => resolve(code ?? 0));
  });
}

/** Ends a command with one clear line. */
export function fail(message: string): never {
  console.error(message);
  process.exit(1);
}
