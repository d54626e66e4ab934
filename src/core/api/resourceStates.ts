export const API_RESOURCE_STATES = Object.freeze({
  /** Nothing was asked for yet, or the only request was abandoned. */
  IDLE: 'idle',
  LOADING: 'loading',
  CONTENT: 'content',
  EMPTY: 'empty',
  ERROR: 'error',
  PERMISSION: 'permission',
  /** A request is under way while earlier data is shown. */
  REFRESHING: 'refreshing',
} as const);

export type ApiResourceState = (typeof API_RESOURCE_STATES)[keyof typeof API_RESOURCE_STATES];

const { IDLE, LOADING, CONTENT, EMPTY, ERROR, PERMISSION, REFRESHING } = API_RESOURCE_STATES;

export const defaultValidateResource = (data: unknown): boolean => (data ?? null) !== null;

export const defaultIsResourceEmpty = (data: unknown): boolean =>
  Array.isArray(data) && data.length === 0;

export function resourceStatusForData<T>(
  data: T,
  isEmpty: (data: T) => boolean = defaultIsResourceEmpty,
): ApiResourceState {
  return isEmpty(data) ? EMPTY : CONTENT;
}

/** What was loaded before stays on the screen; only without it the failure shows. */
export function resourceStatusAfterFailure<T>(
  held: T | null,
  isEmpty: (data: T) => boolean = defaultIsResourceEmpty,
  failure: ApiResourceState = ERROR,
): ApiResourceState {
  return held === null ? failure : resourceStatusForData(held, isEmpty);
}

/** The state as questions that a screen asks. */
export function resourceFlags(status: ApiResourceState) {
  return {
    error: status === ERROR,
    permission: status === PERMISSION,
    failed: status === ERROR || status === PERMISSION,
    loading: status === IDLE || status === LOADING,
    refreshing: status === REFRESHING,
    empty: status === EMPTY,
  };
}
