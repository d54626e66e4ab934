import type { ResourceId } from './model/types';

/** A device write whose refusal by the service would arrive without naming the device. */
export interface FirmwareWriteAttempt {
  readonly id: number;
  readonly pk: ResourceId;
}

export interface OutgoingDeviceMessage {
  command: string;
  pk?: ResourceId;
  data?: unknown;
}

export interface FirmwareRefusal {
  ok: false;
  type: 'PolicyDenied' | 'FirmwareUpdateRequired';
  code?: 'FIRMWARE_UPDATE_REQUIRED';
  reason: 'firmware-update-access-or-offline' | 'firmware-required';
}

/** What the websocket asks of the firmware policy, which lives above it. */
export interface FirmwareGate {
  check(message: OutgoingDeviceMessage): FirmwareRefusal | null;
  track(message: OutgoingDeviceMessage, signal: AbortSignal): FirmwareWriteAttempt | null;
  forgetAttempt(attempt: FirmwareWriteAttempt | null): void;
  handleError(message: { code?: unknown }): boolean;
}

const OPEN_GATE: FirmwareGate = {
  check: () => null,
  track: () => null,
  forgetAttempt: () => undefined,
  handleError: () => false,
};

let registered = OPEN_GATE;

/** Called once, by the module of the firmware policy when it loads. */
export function registerFirmwareGate(gate: FirmwareGate): void {
  registered = gate;
}

export function firmwareGate(): FirmwareGate {
  return registered;
}
