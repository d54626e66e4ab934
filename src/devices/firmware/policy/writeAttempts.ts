import type { FirmwareWriteAttempt, OutgoingDeviceMessage } from '../../../core/firmwareGate';
import { idText, isPlainRecord } from '../../../core/model/records';
import type { ResourceId } from '../../../core/model/types';

/** Milliseconds after which a refusal is no longer blamed on a command. */
const MEMORY = 180_000;

/** Stops what runs on the device; it must reach the device in any state. */
export function firmwareTeardown({ command, data }: OutgoingDeviceMessage): boolean {
  return command === 'update_state' && isPlainRecord(data) && data['action'] === 'cancel';
}

export function isDeviceWrite(message: OutgoingDeviceMessage): boolean {
  const isWrite = message.command === 'update_state' || message.command === 'settings_update';
  return isWrite && !firmwareTeardown(message);
}

/** The service refuses a command without naming the device, so the open commands are remembered. */
export function createWriteAttempts() {
  const attempts = new Map<number, { pk: ResourceId; forget: () => void }>();
  let lastId = 0;

  return {
    /** Forgotten when the signal aborts: the command has ended then. */
    track(pk: ResourceId, signal?: AbortSignal): FirmwareWriteAttempt {
      const id = (lastId += 1);
      const forget = () => {
        clearTimeout(timer);
        signal?.removeEventListener('abort', forget);
        attempts.delete(id);
      };
      const timer = setTimeout(forget, MEMORY);
      signal?.addEventListener('abort', forget);
      attempts.set(id, { pk, forget });
      return { id, pk };
    },
    forget: (attempt: FirmwareWriteAttempt | null) => {
      if (attempt) attempts.get(attempt.id)?.forget();
    },
    clear: () => attempts.forEach(({ forget }) => forget()),
    /** Each device once. */
    devices: (): ResourceId[] => [
      ...new Map([...attempts.values()].map(({ pk }) => [idText(pk), pk])).values(),
    ],
  };
}
