export const STARTUP_STATES = Object.freeze({
  LOADING: 'loading',
  AUTHENTICATED: 'authenticated',
  UNAUTHENTICATED: 'unauthenticated',
  NETWORK_ERROR: 'network-error',
  COMPANY_ERROR: 'company-error',
  IDENTITY_ERROR: 'identity-error',
  FONT_ERROR: 'font-error',
  UPDATE_REQUIRED: 'update-required',
} as const);

export type StartupStatus = (typeof STARTUP_STATES)[keyof typeof STARTUP_STATES];

/** During these states the start-up screen stands in place of everything else. */
export const ERROR_STATES: ReadonlySet<StartupStatus> = new Set([
  STARTUP_STATES.NETWORK_ERROR,
  STARTUP_STATES.COMPANY_ERROR,
  STARTUP_STATES.IDENTITY_ERROR,
  STARTUP_STATES.FONT_ERROR,
  STARTUP_STATES.UPDATE_REQUIRED,
]);

/** What can pass by itself: the start is tried again until it has. */
export const PASSING_STATES: ReadonlySet<StartupStatus> = new Set([
  STARTUP_STATES.NETWORK_ERROR,
  STARTUP_STATES.COMPANY_ERROR,
  STARTUP_STATES.IDENTITY_ERROR,
]);

/** Milliseconds. They end the waiting only: a late step still finishes and takes effect. */
export const STARTUP_TIMEOUTS = Object.freeze({
  REQUIRED_STORAGE_MS: 5000,
  OPTIONAL_STORAGE_MS: 1500,
  LOCATION_MS: 750,
  STATUS_MS: 10_000,
  FONT_MS: 8000,
});

export interface UpdateDetail {
  latest: string | number;
  current: string;
  description?: string | null;
}

export interface StartupState {
  status: StartupStatus;
  detail: UpdateDetail | null;
}
