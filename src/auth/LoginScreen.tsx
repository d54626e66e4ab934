import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useRef } from 'react';
import * as v from 'valibot';
import { useApi } from '../core/api/useApi';
import { buildConfig } from '../core/config/buildConfig';
import { routes } from '../core/routes';
import { alignStart } from '../i18n/direction';
import { i18n } from '../i18n/i18n';
import { AppForm, type FormHandle } from '../ui/form/AppForm';
import { AppPasswordField } from '../ui/form/AppPasswordField';
import { AppPhoneField } from '../ui/form/AppPhoneField';
import { AppSubmitButton } from '../ui/form/AppSubmitButton';
import type { Country } from '../ui/form/country';
import { AppRequestState } from '../ui/state/AppRequestState';
import { type LoginValues, requestLogin } from './accountRequests';
import { useNewSession } from './newSession';
import { AuthPage } from './page/AuthPage';
import { FailureLine } from './page/FailureLine';
import { OtherWay } from './page/OtherWay';
import { TextLink } from './page/TextLink';
import { authSchemas } from './schemas';
import { useCountries } from './useCountries';

export function LoginScreen() {
  const { countries, waiting } = useCountries();
  return (
    <AuthPage title={i18n.t('auth.loginToAccount')} subtitle={i18n.t('auth.loginSubtitle')}>
      {countries ? <LoginForm countries={countries} /> : <AppRequestState {...waiting} />}
    </AuthPage>
  );
}

interface FormProps {
  countries: readonly Country[];
}

function LoginForm({ countries }: FormProps) {
  const navigation = useNavigation();
  const { request, errorMessage, cancel, reset } = useApi(requestLogin);
  const beginSession = useNewSession();
  const form = useRef<FormHandle>(null);
  // Who turns to another screen must not be taken from there by a late answer.
  useFocusEffect(useCallback(() => cancel, [cancel]));

  async function signIn(values: LoginValues) {
    const reply = await request(values);
    if (reply.ok) await beginSession(reply);
  }

  function recoverPassword() {
    // Who comes back from the recovery has a new password: the one that was typed here is void.
    reset();
    form.current?.reset({ ...form.current.getValues(), password: '' });
    navigation.navigate(routes.PASSWORD_RECOVER);
  }

  // A wall panel signs in with an account that exists.
  const isPanel = buildConfig.extra.panel;
  return (
    <AppForm
      formRef={form}
      initialValues={{ phoneNumber: '', password: '', country: countries[0]! }}
      validationSchema={v.object({
        phoneNumber: authSchemas.phoneNumber(),
        password: authSchemas.password(),
      })}
      onSubmit={signIn}
    >
      <FailureLine message={errorMessage} />
      <AppPhoneField
        countries={countries}
        iconName="phone"
        placeholder={i18n.t('form.phoneNumber')}
      />
      <AppPasswordField name="password" iconName="lock" placeholder={i18n.t('form.password')} />
      {isPanel ? null : (
        <TextLink
          title={i18n.t('auth.forgotPassword')}
          onPress={recoverPassword}
          style={{ alignSelf: alignStart() }}
        />
      )}
      <AppSubmitButton title={i18n.t('auth.signIn')} />
      {isPanel ? null : (
        <OtherWay
          question={i18n.t('auth.noAccount')}
          answer={i18n.t('auth.createAccount')}
          onPress={() => navigation.navigate(routes.SIGNUP)}
        />
      )}
    </AppForm>
  );
}
