import type { Endpoint } from '../core/api/apiBinding';
import { useApi } from '../core/api/useApi';
import { isPlainRecord } from '../core/model/records';
import { useAuth } from '../core/session/AuthContext';

/** For the requests that bring a token: with it, the app turns to the home by itself. */
export function useSignIn<Args extends readonly unknown[]>(endpoint: Endpoint<Args>) {
  const { logIn } = useAuth();
  const { request, errorMessage, reset } = useApi(endpoint);

  async function signIn(...args: Args): Promise<void> {
    const reply = await request(...args);
    if (!reply.ok) return;
    const token = isPlainRecord(reply.data) ? reply.data.token : null;
    await logIn(token, reply.sessionGeneration);
  }
  return { signIn, errorMessage, reset };
}
