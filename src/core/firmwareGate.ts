import type { ResourceId } from './model/types';

/** Names the selection of the firmware policy at the moment of asking. */
export interface FirmwareOwnerToken {
  readonly epoch: number;
  readonly owner: string | null;
}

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

/** What the HTTP client and the websocket ask of the firmware policy, which lives above them. */
export interface FirmwareGate {
  capture(): FirmwareOwnerToken;
  owns(token: FirmwareOwnerToken): boolean;
  getSnapshot(pk: ResourceId): { readonly revision: number };
  accept(registration: unknown, options: { revision: number }): boolean;
  /** Called before a home is read. What it returns takes the devices that the reply lists. */
  beginListing(): (registrations: readonly unknown[]) => void;
  check(message: OutgoingDeviceMessage): FirmwareRefusal | null;
  track(message: OutgoingDeviceMessage, signal: AbortSignal): FirmwareWriteAttempt | null;
  forgetAttempt(attempt: FirmwareWriteAttempt | null): void;
  handleError(message: { code?: unknown }): boolean;
}

const OPEN_GATE: FirmwareGate = {
  capture: () => ({ epoch: 0, owner: null }),
  owns: () => false,
  getSnapshot: () => ({ revision: 0 }),
  accept: () => false,
  beginListing: () => () => undefined,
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
