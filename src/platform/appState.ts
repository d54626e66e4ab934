import { AppState } from 'react-native';

/** "active", "background", "inactive" (a system dialog or the list of apps lies over it) and others. */
export const currentAppState = (): string => AppState.currentState ?? 'unknown';

export const isAppActive = (state = currentAppState()): boolean => state === 'active';

/** Whether people see the app. It is so also in a state that the phone has not named yet. */
export const isAppInFront = (state = currentAppState()): boolean =>
  state !== 'background' && state !== 'inactive';

export function subscribe(listener: (state: string) => void): () => void {
  const subscription = AppState.addEventListener('change', listener);
  return () => subscription.remove();
}
