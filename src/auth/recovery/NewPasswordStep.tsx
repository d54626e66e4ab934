/*
 * Last step of a recovery: takes a new password and sends it with what the wizard has confirmed. A
 * failure stays on the form, a success is announced and hands control to the caller.
 */
import * as v from 'valibot';
import { useWrite } from '../../core/api/useWrite';
import { i18n } from '../../i18n/i18n';
import { responseMessage, showAppMessage } from '../../ui/dialogs/flash';
import { AppForm } from '../../ui/form/AppForm';
import { AppPasswordField } from '../../ui/form/AppPasswordField';
import { AppSubmitButton } from '../../ui/form/AppSubmitButton';
import { requestNewPassword } from '../accountRequests';
import { FailureLine } from '../page/FailureLine';
import type { WizardContext } from '../phoneCode/codeWizard';
import { authSchemas } from '../schemas';

interface Props {
  context: WizardContext;
  onDone: () => void;
}

export function NewPasswordStep({ context, onDone }: Props) {
  const { request, errorMessage, isWatched } = useWrite(requestNewPassword, {
    action: i18n.t('auth.recoverPasswordTitle'),
  });

  async function save({ password }: { password: string }) {
    // The form data brings the number and the code proven in the earlier steps; the form itself
    // adds just the password.
    const reply = await request(context.formData, password);
    if (!reply.ok) return;
    const message = responseMessage(reply.data, i18n.t('account.passwordRecovered'));
    showAppMessage({ message, type: 'success' });
    // The success message appears in either case, but the caller is told only while the request is
    // still watched.
    if (isWatched()) onDone();
  }

  // Kept values are spread after the empty password and so replace it: whoever went back and
  // returns finds what was typed.
  return (
    <AppForm
      initialValues={{ password: '', ...context.formData.typed }}
      keepValues={context.keepTyped}
      validationSchema={v.object({ password: authSchemas.password() })}
      onSubmit={save}
    >
      <FailureLine message={errorMessage} />
      <AppPasswordField
        name="password"
        iconName="lock"
        placeholder={i18n.t('form.newPassword')}
        autoComplete="new-password"
        autoFocus
      />
      <AppSubmitButton title={i18n.t('public.save')} />
    </AppForm>
  );
}
