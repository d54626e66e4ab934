import { userApi } from '../../core/api/endpoints/userApi';
import { sessionStore } from '../../core/session/sessionStore';

/**
 * Ends the session here at once, also without a network, and tells the service. The telling starts
 * first: the end locks a wall panel, which from then on sends no sign-out.
 */
export async function signOut(endHere: () => Promise<unknown>): Promise<void> {
  const token = sessionStore.getToken();
  const told = token
    ? userApi.logout({ token }, { headers: { Authorization: `Token ${token}` } })
    : null;
  await Promise.allSettled([endHere(), told]);
}
