/*
 * Asks for a phone number and has the wizard send a code to it. The form checks the number first;
 * the wizard then stores it and moves on if the service agrees, while a refusal stays here as the
 * failure line.
 */
import * as v from 'valibot';
import { codeApi } from '../../core/api/endpoints/codeApi';
import { useApi } from '../../core/api/useApi';
import { i18n } from '../../i18n/i18n';
import { AppForm } from '../../ui/form/AppForm';
import { AppPhoneField } from '../../ui/form/AppPhoneField';
import { AppSubmitButton } from '../../ui/form/AppSubmitButton';
import type { Country } from '../../ui/form/country';
import { FailureLine } from '../page/FailureLine';
import type { WizardContext } from './codeWizard';
import { authSchemas } from '../schemas';

interface Props {
  context: WizardContext;
  countries: readonly Country[];
}

export function PhoneStep({ context, countries }: Props) {
  // The reset goes to the phone field only while a message stands, so editing a refused number
  // takes the message away.
  const { request, errorMessage, reset } = useApi(codeApi.sendCode);
  // What was confirmed earlier wins, so coming back from the code shows that number again.
  // Otherwise the first country is preset, which needs a list that is not empty.
  const { phoneNumber = '', country = countries[0]! } = context.formData;
  return (
    <AppForm
      initialValues={{ phoneNumber, country }}
      validationSchema={v.object({ phoneNumber: authSchemas.phoneNumber() })}
      onSubmit={(values) => context.sendCode(request, values)}
    >
      <FailureLine message={errorMessage} />
      <AppPhoneField
        countries={countries}
        iconName="phone"
        placeholder={i18n.t('form.phoneNumber')}
        onEdited={errorMessage === null ? undefined : reset}
      />
      <AppSubmitButton title={i18n.t('auth.continueAction')} />
    </AppForm>
  );
}
