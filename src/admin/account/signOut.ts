import { userApi } from '../../core/api/endpoints/userApi';
import { sessionStore } from '../../core/session/sessionStore';

/**
 * Ends the session here at once, also without a network, and tells the service with the token that
 * the session has just let go of.
 */
export async function signOut(endHere: () => Promise<unknown>): Promise<void> {
  const token = sessionStore.getToken();
  const ended = endHere();
  const told = token
    ? userApi.logout({ token }, { headers: { Authorization: `Token ${token}` } })
    : null;
  await Promise.allSettled([ended, told]);
}
