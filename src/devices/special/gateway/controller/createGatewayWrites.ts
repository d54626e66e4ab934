import { createStore } from '../../../../core/shapes/store';
import type { LineProblem } from '../../../commands/lineAnswer';
import { matchModbusGatewayFeedback, type SentCommand } from '../model/command';
import type { ModbusDatapoint } from '../model/datapoint';
import type { ModbusGatewayModel } from '../model/gatewayModel';
import { findModbusGatewayPoint, modbusGatewayIdentityKey } from '../model/points';

/** A command that awaits the last word of the gateway. */
export interface ModbusGatewayOperation extends SentCommand {
  /** The datapoint's revision when the command was made. */
  readonly revision: number | null;
  readonly status: 'sending' | 'accepted' | 'pending';
}

/** How the last command of a datapoint ended. */
export interface ModbusGatewayWriteResult {
  readonly status: 'verified' | 'failed' | 'unknown' | 'invalid' | LineProblem;
  /** What went wrong, in the gateway's own words, or empty. */
  readonly error: string;
}

/** By the identity key of the datapoint. A datapoint has a running command or a result, never both. */
export interface GatewayWrites {
  readonly operations: Readonly<Record<string, ModbusGatewayOperation>>;
  readonly results: Readonly<Record<string, ModbusGatewayWriteResult>>;
}

const NONE: GatewayWrites = { operations: {}, results: {} };

/** Follows each command of a gateway until the gateway has said how it ended. */
export function createGatewayWrites(onVerified: (key: string) => void) {
  const store = createStore(NONE);
  const read = store.getSnapshot;
  const waiting = new Map<string, AbortController>();
  /** Commands without a last word, also those that nobody waits for any more: a late one counts. */
  const unanswered = new Map<string, ModbusGatewayOperation>();

  function release(key: string): void {
    waiting.get(key)?.abort();
    waiting.delete(key);
  }

  function end(key: string, status: ModbusGatewayWriteResult['status'], error = ''): void {
    release(key);
    const { operations, results } = read();
    store.publish({
      operations: without(operations, key),
      results: { ...results, [key]: { status, error } },
    });
  }

  /** Forgets the commands of a datapoint and how they ended. */
  function forget(key: string): void {
    release(key);
    unanswered.delete(key);
    const { operations, results } = read();
    store.publish({ operations: without(operations, key), results: without(results, key) });
  }

  function hearAnswer(key: string, sent: ModbusGatewayOperation, point: ModbusDatapoint): void {
    const { operations, results } = read();
    const { status, error } = matchModbusGatewayFeedback(sent, point) ?? {};
    if (!status) return;
    if (status === 'accepted' || status === 'pending') {
      const running = operations[key];
      if (!running || running.status === status) return;
      store.publish({ results, operations: { ...operations, [key]: { ...running, status } } });
      return;
    }
    // The gateway may find out later what became of a command.
    if (status !== 'unknown') unanswered.delete(key);
    if (status === 'verified') onVerified(key);
    if (results[key]?.status !== status) end(key, status, error);
  }

  return {
    getSnapshot: read,
    subscribe: store.subscribe,
    end,
    forget,

    /** The signal aborts when nobody waits for the command any more. */
    begin(point: ModbusDatapoint, requestId: string): AbortSignal {
      const key = modbusGatewayIdentityKey(point);
      const { index, datapointId, revision } = point;
      const operation = { index, datapointId, revision, requestId, status: 'sending' } as const;
      const requests = new AbortController();
      waiting.set(key, requests);
      unanswered.set(key, operation);
      const { operations, results } = read();
      store.publish({
        operations: { ...operations, [key]: operation },
        results: without(results, key),
      });
      return requests.signal;
    },

    /** Takes what the gateway says now. */
    hear(model: ModbusGatewayModel): void {
      unanswered.forEach((sent, key) => {
        const { index: channelIndex, datapointId, revision } = sent;
        const point = findModbusGatewayPoint(model, { channelIndex, datapointId });
        if (point?.revision === revision) hearAnswer(key, sent, point);
        else forget(key);
      });
    },

    /** Nobody can hear of the running commands any more; they may still take effect. */
    giveUp(): void {
      Object.keys(read().operations).forEach((key) => end(key, 'cancelled'));
    },

    /** Forgets how ended commands went. What the gateway still says of them is ignored. */
    clear(): void {
      const { operations } = read();
      unanswered.forEach((_, key) => key in operations || unanswered.delete(key));
      store.publish({ operations, results: {} });
    },
  };
}

function without<T>(record: Readonly<Record<string, T>>, key: string): Readonly<Record<string, T>> {
  const { [key]: _, ...rest } = record;
  return rest;
}
