/*
 * First step of a sign-up: loads the countries, then asks for a phone number and the agreement. A
 * valid form goes to the wizard, which has the code sent and moves on when the service accepts.
 * Those who have an account can leave for the login.
 */
import { useNavigation } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import * as v from 'valibot';
import { codeApi } from '../../core/api/endpoints/codeApi';
import { useApi } from '../../core/api/useApi';
import { routes, type RouteParams } from '../../core/routes';
import { i18n } from '../../i18n/i18n';
import { AppForm } from '../../ui/form/AppForm';
import { AppPhoneField } from '../../ui/form/AppPhoneField';
import { AppSubmitButton } from '../../ui/form/AppSubmitButton';
import type { Country } from '../../ui/form/country';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { FailureLine } from '../page/FailureLine';
import { OtherWay } from '../page/OtherWay';
import type { WizardContext } from '../phoneCode/codeWizard';
import { authSchemas } from '../schemas';
import { useCountries } from '../useCountries';
import { AgreementField } from './AgreementField';

export function PhoneNumberStep({ context }: { context: WizardContext }) {
  const { countries, waiting } = useCountries();
  // The form is mounted once the countries are there, because its initial country is taken from
  // them.
  if (!countries) return <AppRequestState {...waiting} />;
  return <PhoneNumberForm context={context} countries={countries} />;
}

interface FormProps {
  context: WizardContext;
  countries: readonly Country[];
}

function PhoneNumberForm({ context, countries }: FormProps) {
  // The reset is passed on while a message stands, so the first edit after a refusal clears it.
  const { request, errorMessage, reset } = useApi(codeApi.sendCode);
  const navigation = useNavigation<NativeStackNavigationProp<RouteParams>>();
  // A number confirmed before is filled in again; without one the field is empty and the first
  // country is chosen.
  const { phoneNumber = '', country = countries[0]! } = context.formData;
  // The agreement starts unticked whenever the form is mounted, since the wizard stores just the
  // number and the country. The link to the login pops back to a login screen already in the stack
  // instead of laying a second one on top.
  return (
    <AppForm
      initialValues={{ phoneNumber, country, isAgree: false }}
      validationSchema={v.object({
        phoneNumber: authSchemas.phoneNumber(),
        isAgree: authSchemas.isAgree(),
      })}
      onSubmit={(values) => context.sendCode(request, values)}
    >
      <FailureLine message={errorMessage} />
      <AppPhoneField
        countries={countries}
        iconName="phone"
        placeholder={i18n.t('form.phoneNumber')}
        onEdited={errorMessage === null ? undefined : reset}
      />
      <AgreementField name="isAgree" />
      <AppSubmitButton title={i18n.t('auth.continueAction')} />
      <OtherWay
        question={i18n.t('auth.haveAccount')}
        answer={i18n.t('auth.signIn')}
        onPress={() => navigation.popTo(routes.LOGIN)}
      />
    </AppForm>
  );
}
