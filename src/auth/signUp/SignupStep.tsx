import * as v from 'valibot';
import { useWrite } from '../../core/api/useWrite';
import { i18n } from '../../i18n/i18n';
import { showAppMessage } from '../../ui/dialogs/flash';
import { AppForm } from '../../ui/form/AppForm';
import { AppFormField } from '../../ui/form/AppFormField';
import { AppPasswordField } from '../../ui/form/AppPasswordField';
import { AppSubmitButton } from '../../ui/form/AppSubmitButton';
import { requiredText } from '../../ui/form/requiredText';
import { type ProfileValues, requestSignup } from '../accountRequests';
import { endUnwanted, useNewSession } from '../newSession';
import { FailureLine } from '../page/FailureLine';
import { TextLink } from '../page/TextLink';
import type { WizardContext } from '../phoneCode/codeWizard';
import { authSchemas } from '../schemas';

export function SignupStep({ context }: { context: WizardContext }) {
  const { request, errorMessage, isWatched } = useWrite(requestSignup, {
    action: i18n.t('auth.createAccountAction'),
  });
  const beginSession = useNewSession();

  async function signUp(values: ProfileValues) {
    const reply = await request(context.formData, values);
    if (!reply.ok) return;
    if (isWatched()) return beginSession(reply);
    endUnwanted(reply);
    showAppMessage({ message: i18n.t('auth.accountCreated'), type: 'success' });
  }

  return (
    <AppForm
      initialValues={{ firstName: '', lastName: '', password: '', ...context.formData.typed }}
      keepValues={context.keepTyped}
      validationSchema={v.object({
        firstName: requiredText(),
        lastName: requiredText(),
        password: authSchemas.password(),
      })}
      onSubmit={signUp}
    >
      <FailureLine message={errorMessage} />
      <AppFormField
        name="firstName"
        iconName="person"
        placeholder={i18n.t('form.firstName')}
        autoComplete="given-name"
        autoFocus
      />
      <AppFormField
        name="lastName"
        iconName="person-search"
        placeholder={i18n.t('form.lastName')}
        autoComplete="family-name"
      />
      <AppPasswordField
        name="password"
        iconName="lock"
        placeholder={i18n.t('form.password')}
        autoComplete="new-password"
      />
      <AppSubmitButton title={i18n.t('auth.createAccountAction')} />
      <TextLink
        role="button"
        quiet
        title={i18n.t('public.back')}
        onPress={context.previousStep}
        style={{ alignSelf: 'center' }}
      />
    </AppForm>
  );
}
