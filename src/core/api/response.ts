/** Words that name why a call failed. A transport may use others, which nobody tests for. */
export type ApiProblem =
  | 'CLIENT_ERROR'
  | 'SERVER_ERROR'
  | 'TIMEOUT_ERROR'
  | 'CONNECTION_ERROR'
  | 'NETWORK_ERROR'
  | 'CANCEL_ERROR'
  | 'INVALID_RESPONSE'
  | 'PANEL_POLICY_DENIED';

interface ApiResponseBase {
  status?: number | null;
  headers?: Readonly<Record<string, string>>;
  /** Generation of the session that the request was bound to. */
  sessionGeneration?: number;
  /** This reply ended the session. */
  sessionExpired?: boolean;
  /** Both true when the result must be neither applied nor shown as an error. */
  cancelled?: boolean;
  stale?: boolean;
}

export interface ApiSuccess<T = unknown> extends ApiResponseBase {
  ok: true;
  problem?: null;
  data: T;
}

export interface ApiFailure extends ApiResponseBase {
  ok: false;
  problem: ApiProblem;
  /** The service's own error body, or null. Read texts in it only after checking that they are texts. */
  data: unknown;
  exception?: unknown;
  /** A panel refusal: which rule refused. */
  type?: 'PolicyDenied';
  code?: 'PANEL_POLICY_DENIED';
  reason?: string;
  /** Loading a home: the service refused it, or its reply was unusable. Never set for a lost connection. */
  accessUnavailable?: boolean;
  permissionReadFailed?: boolean;
}

/** The result of every REST call. Calls resolve to it and never reject. */
export type ApiResponse<T = unknown> = ApiSuccess<T> | ApiFailure;

export interface ApiRequestOptions {
  signal?: AbortSignal;
  /** The request is cancelled before sending unless this is still the session's generation. */
  sessionGeneration?: number;
  /** Asked before and after the request; false refuses or withholds the result. */
  panelOwnerCurrent?: () => boolean;
  /** Belongs to the reading of a home: a refusal is no reason to read that home again. */
  isPartOfHome?: boolean;
  /** A home is read beside its own loads: it overtakes none of them. */
  aside?: boolean;
  /** Milliseconds. */
  timeout?: number;
  headers?: Readonly<Record<string, string>>;
}

/**
 * For calls that change something. They take no signal: a change goes on when the screen that asked
 * for it has gone.
 */
export type ChangeOptions = Omit<ApiRequestOptions, 'signal'> & { signal?: never };
