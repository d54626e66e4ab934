import { userApi } from '../core/api/endpoints/userApi';
import { CANCELLED } from '../core/api/http';
import { unlessDone } from '../core/api/lostReply';
import type { ApiRequestOptions, ApiResponse, ChangeOptions } from '../core/api/response';
import { buildConfig } from '../core/config/buildConfig';
import { appIdStore } from '../core/session/appIdStore';
import { sessionStore } from '../core/session/sessionStore';
import type { Country } from '../ui/form/country';
import { withEnteredPassword } from './enteredPassword';
import { endUnwanted } from './newSession';
import { recipient, type WizardData } from './phoneCode/codeWizard';

export interface LoginValues {
  phoneNumber: string;
  password: string;
  country: Country;
}

export interface ProfileValues {
  firstName: string;
  lastName: string;
  password: string;
}

/** Rejects when the id of this installation cannot be read. */
async function installation() {
  return {
    app_id: await appIdStore.getAppId(),
    device_name: buildConfig.deviceName,
    app_version: buildConfig.version,
    platform: 'android',
  } as const;
}

const provenNumber = (formData: WizardData) => ({
  ...recipient(formData),
  code: formData.code ?? '',
});

/**
 * Resolves as soon as it is given up. The request goes on all the same: only its reply names the session
 * that the service has opened by then, and that has to be ended.
 */
export async function requestLogin(
  { phoneNumber, password, country }: LoginValues,
  { signal, ...options }: ApiRequestOptions = {},
): Promise<ApiResponse> {
  const person = { phone_number: phoneNumber, country: country.pk };
  const body = { ...person, ...(await installation()) };
  if (signal?.aborted) return CANCELLED;
  const asked = withEnteredPassword(password, async (entered) =>
    signal?.aborted ? CANCELLED : userApi.login({ ...body, password: entered }, options),
  );
  return new Promise((resolve) => {
    signal?.addEventListener('abort', () => resolve(CANCELLED));
    void asked.then((reply) => (signal?.aborted ? endUnwanted(reply) : resolve(reply)));
  });
}

export async function requestSignup(
  formData: WizardData,
  { firstName, lastName, password }: ProfileValues,
  options?: ChangeOptions,
) {
  const person = { first_name: firstName, last_name: lastName, password };
  return userApi.signup(
    { ...provenNumber(formData), ...person, ...(await installation()) },
    options,
  );
}

/** A password that was set though the reply got lost lets its owner in. */
export async function requestNewPassword(
  formData: WizardData,
  password: string,
  options?: ChangeOptions,
) {
  const { phone_number, country } = recipient(formData);
  return unlessDone(
    await userApi.passwordRecover({ ...provenNumber(formData), password }, options),
    async () => userApi.login({ phone_number, country, password, ...(await installation()) }),
    (answer) => {
      endUnwanted(answer);
      return answer.ok ? {} : undefined;
    },
  );
}

export function requestPasswordChange(
  { passwordOld, passwordNew }: { passwordOld: string; passwordNew: string },
  options?: ChangeOptions,
) {
  // The second try must not reach the account of somebody who has signed in meanwhile.
  const { generation: sessionGeneration } = sessionStore.getSnapshot();
  return withEnteredPassword(passwordOld, (password_old) =>
    userApi.passwordChange(
      { password_old, password_new: passwordNew },
      { sessionGeneration, ...options },
    ),
  );
}
