import type { PlainTextKey } from '../../i18n/i18n';
import { type BlamelessProblem, blamelessMessageKey } from './lineAnswer';

export const DEVICE_COMMAND_STATUS = Object.freeze({
  REQUESTED: 'requested',
  SENT: 'sent',
  ACKNOWLEDGED: 'acknowledged',
  UNCONFIRMED: 'unconfirmed',
  DENIED: 'denied',
  FAILED: 'failed',
  TIMED_OUT: 'timed_out',
  CANCELLED: 'cancelled',
} as const);

export type DeviceCommandStatus =
  (typeof DEVICE_COMMAND_STATUS)[keyof typeof DEVICE_COMMAND_STATUS];
/** The states in which a command can end. */
export type FinalCommandStatus = Exclude<DeviceCommandStatus, 'requested' | 'sent'>;

/** How a command failed, as it is told to people: the device is not to blame for everything. */
export type CommandProblem = DeviceCommandStatus | BlamelessProblem;

type Fields = Readonly<Record<string, unknown>>;

export interface DeviceCommandOperation<Metadata = Fields> {
  readonly id: number;
  readonly key: string;
  readonly payload: Fields;
  readonly metadata: Metadata;
  readonly status: 'requested';
  /** Its signal travels with the send; it is aborted when the command ends, however it ends. */
  readonly controller: AbortController;
}

export interface DeviceCommandResult<Metadata = Fields> {
  readonly id: number;
  readonly key: string;
  readonly payload: Fields;
  readonly metadata: Metadata;
  readonly status: FinalCommandStatus;
  readonly reason?: string;
  readonly dispatched?: boolean;
}

type CommandKey = string | number;
type CommandEnding = Partial<Pick<DeviceCommandResult, 'reason' | 'dispatched'>>;

const FAILURES = new Set<unknown>(['failed', 'timed_out', 'cancelled']);

/**
 * Follows each command from the press to its outcome. A key has one running command at most, or the
 * outcome of its last one, never both. Calls with a command that has ended change nothing.
 */
export function createDeviceCommandLifecycle<Metadata extends object = Fields>() {
  type Operation = DeviceCommandOperation<Metadata>;
  type Result = DeviceCommandResult<Metadata>;

  const running = new Map<string, Operation>();
  const results = new Map<string, Result>();
  let lastId = 0;

  /** As it stands now; null when it has ended. */
  function latest({ key, id }: Pick<Operation, 'key' | 'id'>): Operation | null {
    const held = running.get(key);
    return held?.id === id ? held : null;
  }

  /** Null when it has ended already. */
  function complete(
    operation: Operation,
    status: FinalCommandStatus,
    ending: CommandEnding = {},
  ): Result | null {
    const held = latest(operation);
    if (!held) return null;
    const { id, key, payload, metadata, controller } = held;
    running.delete(key);
    controller.abort();
    const result: Result = { ...ending, id, key, payload, metadata, status };
    results.set(key, result);
    return result;
  }

  const cancel = (operation: Operation, reason = 'ownership-changed') =>
    complete(operation, 'cancelled', { reason });

  return {
    /** Null when the key has a running command: that one goes on untouched, nothing is queued. */
    begin(key: CommandKey, payload: Fields, metadata: Metadata): Operation | null {
      const name = String(key);
      if (running.has(name)) return null;
      results.delete(name);
      lastId += 1;
      const operation: Operation = {
        id: lastId,
        key: name,
        payload: { ...payload },
        metadata: { ...metadata },
        status: 'requested',
        controller: new AbortController(),
      };
      running.set(name, operation);
      return operation;
    },
    /** Notes what happens to a command while it runs. */
    note(operation: Operation, news: Partial<Metadata>): void {
      const held = latest(operation);
      if (held) running.set(held.key, { ...held, metadata: { ...held.metadata, ...news } });
    },
    complete,
    cancelAll: (reason?: string): Result[] =>
      [...running.values()].flatMap((operation) => cancel(operation, reason) ?? []),
    latest,
    running: (key: CommandKey) => running.get(String(key)) ?? null,
    result: (key: CommandKey) => results.get(String(key)) ?? null,
    clearResult: (key: CommandKey) => results.delete(String(key)),
    active: () => [...running.values()],
    resultEntries: () => [...results.entries()],
  };
}

export function isDeviceCommandFailure(status: unknown): boolean {
  return FAILURES.has(status);
}

const PROBLEM_TEXTS: Partial<Record<CommandProblem, PlainTextKey>> = {
  timed_out: 'home.commandTimedOut',
  cancelled: 'home.commandCancelled',
};

export function deviceCommandMessageKey(problem: CommandProblem | null): PlainTextKey {
  if (!problem) return 'home.commandFailed';
  return blamelessMessageKey(problem) ?? PROBLEM_TEXTS[problem] ?? 'home.commandFailed';
}
