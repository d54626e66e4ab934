import * as v from 'valibot';
import { i18n } from '../../i18n/i18n';
import { AppForm } from '../../ui/form/AppForm';
import { AppPhoneField } from '../../ui/form/AppPhoneField';
import { AppSubmitButton } from '../../ui/form/AppSubmitButton';
import type { Country } from '../../ui/form/country';
import { FailureLine } from '../page/FailureLine';
import type { SendCode, WizardContext } from './codeWizard';
import { authSchemas } from '../schemas';

interface Props {
  context: WizardContext;
  countries: readonly Country[];
  send: SendCode;
  errorMessage: string | null;
  /** The refused number is being changed. */
  onForget: () => void;
}

export function PhoneStep({ context, countries, send, errorMessage, onForget }: Props) {
  const { phoneNumber = '', country = countries[0]! } = context.formData;
  return (
    <AppForm
      initialValues={{ phoneNumber, country }}
      validationSchema={v.object({ phoneNumber: authSchemas.phoneNumber() })}
      onSubmit={(values) => context.sendCode(send, values)}
    >
      <FailureLine message={errorMessage} />
      <AppPhoneField
        countries={countries}
        iconName="phone"
        placeholder={i18n.t('form.phoneNumber')}
        onEdited={errorMessage === null ? undefined : onForget}
      />
      <AppSubmitButton title={i18n.t('auth.continueAction')} />
    </AppForm>
  );
}
