import type { ApiReply } from '../core/api/apiBinding';
import { userApi } from '../core/api/endpoints/userApi';
import { isPlainRecord } from '../core/model/records';
import { useAuth } from '../core/session/AuthContext';

/** For the requests that bring a token: with it, the app turns to the home by itself. */
export function useSignIn<Args extends readonly unknown[]>(
  request: (...args: Args) => Promise<ApiReply>,
) {
  const { logIn } = useAuth();
  return async (...args: Args): Promise<void> => {
    const reply = await request(...args);
    if (!reply.ok) return;
    const token = isPlainRecord(reply.data) ? reply.data.token : null;
    const { ok } = await logIn(token, reply.sessionGeneration);
    // Nobody holds the token any more, but the service would keep its session open.
    if (!ok && typeof token === 'string') {
      void userApi.logout({ token }, { headers: { Authorization: `Token ${token}` } });
    }
  };
}
