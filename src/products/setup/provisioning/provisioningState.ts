/** What a long step of the set-up is doing. */
export const PROVISIONING_PHASE = Object.freeze({
  IDLE: 'idle',
  CONNECTING: 'connecting',
  VALIDATING: 'validating',
  WAITING_RESTART: 'waiting_restart',
  REGISTERING: 'registering',
  CONFIRMING: 'confirming',
  /** Deletes a registration whose device did not come online. */
  RECOVERING: 'recovering',
  SUCCEEDED: 'succeeded',
  FAILED: 'failed',
  CANCELLED: 'cancelled',
} as const);
export type ProvisioningPhase = (typeof PROVISIONING_PHASE)[keyof typeof PROVISIONING_PHASE];

/** The last three are final. */
export const PROVISIONING_STATUS = Object.freeze({
  IDLE: 'idle',
  RUNNING: 'running',
  PAUSED: 'paused',
  SUCCEEDED: 'succeeded',
  FAILED: 'failed',
  CANCELLED: 'cancelled',
} as const);
export type ProvisioningStatus = (typeof PROVISIONING_STATUS)[keyof typeof PROVISIONING_STATUS];

export const PROVISIONING_ERROR = Object.freeze({
  CANCELLED: 'cancelled',
  CLIENT: 'client_error',
  CONNECTION_TIMEOUT: 'connection_timeout',
  VALIDATION_FAILED: 'validation_failed',
  VALIDATION_TIMEOUT: 'validation_timeout',
  /** The service has not heard of the device: it did not join the Wi-Fi that it was given. */
  NOT_ON_WIFI: 'not_on_wifi',
  REGISTRATION_TIMEOUT: 'registration_timeout',
  CONFIRMATION_TIMEOUT: 'confirmation_timeout',
  CLEANUP_FAILED: 'cleanup_failed',
  INVALID_RESPONSE: 'invalid_response',
  UNAUTHORIZED: 'unauthorized',
  FORBIDDEN: 'forbidden',
  DUPLICATE: 'duplicate',
  NON_SMART: 'non_smart',
  EXPIRED: 'expired',
} as const);
export type ProvisioningError = (typeof PROVISIONING_ERROR)[keyof typeof PROVISIONING_ERROR];

export const PROVISIONING_PAUSE = Object.freeze({
  APP_INACTIVE: 'app_inactive',
  NETWORK_UNAVAILABLE: 'network_unavailable',
} as const);
export type ProvisioningPause = (typeof PROVISIONING_PAUSE)[keyof typeof PROVISIONING_PAUSE];

export const PROVISIONING_TIMING = Object.freeze({
  /** Each request to the device on its own network, and to the service. */
  LOCAL_REQUEST_TIMEOUT_MS: 5_000,
  CLOUD_REQUEST_TIMEOUT_MS: 15_000,
  INITIAL_RETRY_MS: 1_000,
  REGISTRATION_INITIAL_RETRY_MS: 2_000,
  CONNECTION_DEADLINE_MS: 180_000,
  CONNECTION_RETRY_MS: 5_000,
  VALIDATION_DEADLINE_MS: 42_000,
  VALIDATION_RETRY_MS: 1_000,
  DEVICE_RESTART_DELAY_MS: 2_500,
  REGISTRATION_DEADLINE_MS: 150_000,
  REGISTRATION_RETRY_MS: 5_000,
  CONFIRMATION_DEADLINE_MS: 45_000,
  CONFIRMATION_RETRY_MS: 3_000,
  CLEANUP_DEADLINE_MS: 30_000,
  CLEANUP_RETRY_MS: 3_000,
  /** What a step has at least when it goes on after a pause, however late that is. */
  RESUMED_MS: 15_000,
});

export interface ProvisioningState {
  readonly phase: ProvisioningPhase;
  readonly status: ProvisioningStatus;
  /** Answers judged in this phase. */
  readonly attempt: number;
  /** From 0 to 1; at most 0.95 until the outcome is known. */
  readonly progress: number;
  /** Milliseconds, like the next one. */
  readonly startedAt: number;
  readonly phaseStartedAt: number;
  /** Why it failed. While it runs: what it waits for, if the last answers named it. */
  readonly errorCode: ProvisioningError | null;
  readonly pauseReason: ProvisioningPause | null;
  /** What the task found, or the details of its failure. */
  readonly data: unknown;
}

/** Milliseconds of a clock that nobody sets: a phone that finds its network again often corrects its time. */
export const steadyTime = () => performance.now();

export function createProvisioningState(
  phase: ProvisioningPhase = PROVISIONING_PHASE.IDLE,
  startedAt = steadyTime(),
): ProvisioningState {
  return {
    phase,
    status:
      phase === PROVISIONING_PHASE.IDLE ? PROVISIONING_STATUS.IDLE : PROVISIONING_STATUS.RUNNING,
    attempt: 0,
    progress: 0,
    startedAt,
    phaseStartedAt: startedAt,
    errorCode: null,
    pauseReason: null,
    data: null,
  };
}
