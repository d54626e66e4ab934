import { userApi } from '../core/api/endpoints/userApi';
import type { ApiResponse, ApiSuccess } from '../core/api/response';
import { isPlainRecord } from '../core/model/records';
import { useAuth } from '../core/session/AuthContext';
import { sentCode } from './phoneCode/sentCode';

const tokenOf = ({ data }: ApiResponse) => (isPlainRecord(data) ? data.token : null);

/** Ends the session that came with a reply: nobody holds its token, but the service keeps it open. */
export function endUnwanted(reply: ApiResponse): void {
  const token = tokenOf(reply);
  if (typeof token !== 'string') return;
  void userApi.logout({ token }, { headers: { Authorization: `Token ${token}` } });
}

/** For replies that bring a token: with it, the app turns to the home by itself. */
export function useNewSession() {
  const { logIn } = useAuth();
  return async (reply: ApiSuccess): Promise<void> => {
    const { ok } = await logIn(tokenOf(reply), reply.sessionGeneration);
    if (ok) sentCode.forget();
    else endUnwanted(reply);
  };
}
