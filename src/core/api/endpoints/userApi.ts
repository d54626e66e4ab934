import { isPlainRecord } from '../../model/records';
import type { PlainRecord, ResourceId } from '../../model/types';
import { toBackendAppVersion } from '../../config/appVersion';
import { appIdStore } from '../../session/appIdStore';
import { sessionStore } from '../../session/sessionStore';
import { api, direct, inTurn } from '../client';
import { CANCELLED } from '../http';
import { overwrite, type Overwrite, readAs, unlessDone } from '../lostReply';
import type { ApiRequestOptions, ApiResponse, ChangeOptions } from '../response';
import type { CodeReason } from './codeApi';

interface AppIdentity {
  app_id: string;
  device_name: string;
  /** The build's version; the service gets its own number for it. */
  app_version: string;
  platform: 'android';
}

export interface LoginBody extends AppIdentity {
  phone_number: string;
  password: string;
  country: ResourceId;
}

export interface SignupBody extends LoginBody {
  code: string;
  reason: CodeReason;
  first_name: string;
  last_name: string;
}

export interface StatusBody {
  token: string;
  device_name: string;
  app_version: string;
  /** The location as the phone delivers it. */
  location?: unknown;
}

interface PhoneProof {
  phone_number: string;
  country: ResourceId;
  reason: CodeReason;
  code: string;
}

const withServerVersion = <Body extends { app_version: string }>(body: Body) => ({
  ...body,
  app_version: toBackendAppVersion(body.app_version),
});

/**
 * Asks whether the service still accepts the session. It belongs to one session: a late check can
 * neither confirm nor end a newer one.
 */
async function status(body: StatusBody, options: ApiRequestOptions = {}): Promise<ApiResponse> {
  const { sessionGeneration = sessionStore.getSnapshot().generation } = options;
  const isCurrent = () => !options.signal?.aborted && sessionStore.isCurrent(sessionGeneration);
  const cancelled = { ...CANCELLED, sessionGeneration };
  if (!isCurrent()) return cancelled;
  const versioned = withServerVersion(body);
  const app_id = await appIdStore.getAppId();
  if (!isCurrent()) return cancelled;
  return api.post('user/status', { ...versioned, app_id }, { ...options, sessionGeneration });
}

const PROFILE = 'user/profile';

export const userApi = {
  login: (body: LoginBody, options?: ApiRequestOptions) =>
    direct.post('user/login', withServerVersion(body), options),

  /** Takes the ending token as a header of its own: the session has already let go of it. */
  logout: (body: { token: string }, options?: ApiRequestOptions) =>
    api.post('user/logout', body, options),

  /** An account that was made though the reply got lost lets its owner in. */
  signup: async (body: SignupBody, options?: ChangeOptions) =>
    unlessDone(
      await api.post('user/signup', withServerVersion(body), options),
      () => {
        const {
          code: _code,
          reason: _reason,
          first_name: _first,
          last_name: _last,
          ...login
        } = body;
        return userApi.login(login, options);
      },
      (answer) => (answer.ok ? answer.data : undefined),
    ),

  deteleAcount: (options?: ChangeOptions) => api.delete('user/delete', undefined, options),

  status,

  getUserInfo: (options?: ApiRequestOptions) => api.get('user/info', undefined, options),

  getUserProfile: (options?: ApiRequestOptions) => api.get(PROFILE, undefined, options),

  putUserProfile: (change: Overwrite<PlainRecord, FormData>, options?: ChangeOptions) =>
    inTurn(PROFILE, (calls) => {
      const read = () => readAs(calls.get(PROFILE, undefined, options), isPlainRecord);
      const write = (body: FormData) => calls.put(PROFILE, body, options);
      return overwrite({ read, write }, change);
    }),

  passwordChange: async (
    body: { password_old: string; password_new: string },
    options?: ChangeOptions,
  ) => {
    const change = (password_old: string) =>
      api.post('user/password/change', { ...body, password_old }, options);
    return unlessDone(
      await change(body.password_old),
      // If only the reply was lost, the new password is the old one by now.
      () => change(body.password_new),
      ({ ok, data }) => (ok ? data : undefined),
    );
  },

  phoneNumberChange: async (body: PhoneProof, options?: ChangeOptions) =>
    unlessDone(
      await api.post('user/phone_number/change', body, options),
      () => userApi.getUserInfo(options),
      // If only the reply was lost, the number is the user's own by now, and is refused as taken.
      ({ data }) =>
        isPlainRecord(data) && data.phone_number === body.phone_number ? {} : undefined,
    ),

  passwordRecover: (body: PhoneProof & { password: string }, options?: ChangeOptions) =>
    api.post('user/password/recover', body, options),
};
