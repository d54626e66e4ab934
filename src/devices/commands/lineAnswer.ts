import type { PlainTextKey } from '../../i18n/i18n';

/** Failures for which the device is not to blame, with the text that tells people the real cause. */
const BLAMELESS = {
  no_access: 'home.commandNoAccess',
  /** The home did not confirm the rights in time. */
  home_unread: 'home.commandHomeUnread',
  not_connected: 'error.serverLoss',
  /** The command seemed to leave, but nothing has been heard of the service since. */
  line_dead: 'error.serverLoss',
} as const satisfies Record<string, PlainTextKey>;

export type BlamelessProblem = keyof typeof BLAMELESS;

/** Why a command came to nothing. */
export type LineProblem =
  | BlamelessProblem
  | 'device_silent'
  | 'update_needed'
  /** Nobody waits for it any more, or it was meant for a device that was replaced. */
  | 'cancelled';

/** What became of a command, as far as that can be told without knowing the device. */
export type LineAnswer = 'sent' | LineProblem;

export const isBlameless = (problem: string | undefined): problem is BlamelessProblem =>
  problem !== undefined && Object.hasOwn(BLAMELESS, problem);

/** Null where the device is to blame: how it failed is for its own screen to say. */
export const blamelessMessageKey = (problem: string | undefined): PlainTextKey | null =>
  isBlameless(problem) ? BLAMELESS[problem] : null;

/** Whether the command leaves no mark: the screen shows already why nothing can come of it. */
export const isVoid = (answer: LineAnswer): boolean =>
  answer === 'cancelled' || answer === 'update_needed';

/** Whether the device may have obeyed all the same. */
export const isUncertain = (answer: string | null | undefined): boolean =>
  answer === 'device_silent' || answer === 'line_dead';
