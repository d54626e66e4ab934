export type MusicResult = { ok: true } | { ok: false; error: { code: string } };

export const OK: MusicResult = { ok: true };
export const refused = (code: string): MusicResult => ({ ok: false, error: { code } });

export class MusicError extends Error {
  readonly code: string;

  constructor(code: string) {
    super(code);
    this.code = code;
  }
}

/** The player's own errors carry a code too. */
export function codeOf(error: unknown, fallback = 'MUSIC_COMMAND_FAILED'): string {
  const code: unknown = error instanceof Error && 'code' in error ? error.code : null;
  return typeof code === 'string' ? code : fallback;
}

export const outcome = (work: Promise<unknown>): Promise<MusicResult> =>
  work.then(
    () => OK,
    (error: unknown) => refused(codeOf(error)),
  );
