import { useRef, type ComponentProps } from 'react';
import * as v from 'valibot';
import { codeApi } from '../../core/api/endpoints/codeApi';
import { useApi } from '../../core/api/useApi';
import { i18n } from '../../i18n/i18n';
import { AppCodeField } from '../../ui/form/AppCodeField';
import { AppForm, type FormHandle } from '../../ui/form/AppForm';
import { AppResendCode } from '../../ui/form/AppResendCode';
import { AppSubmitButton } from '../../ui/form/AppSubmitButton';
import { FailureLine } from '../page/FailureLine';
import { authSchemas } from '../schemas';
import type { VerifyCode, WizardContext } from './codeWizard';

interface Props {
  context: WizardContext;
}

/** Checks a code, for what is done with it later. */
export function CodeForm(props: Props) {
  const { request, errorMessage, reset } = useApi(codeApi.verifyCode);
  return <CodeFields {...props} check={request} errorMessage={errorMessage} onForget={reset} />;
}

interface FieldsProps extends Props {
  check: VerifyCode;
  errorMessage: string | null;
  /** The refused code is being changed. */
  onForget: () => void;
}

export function CodeFields({ context, check, errorMessage, onForget }: FieldsProps) {
  const { request: send } = useApi(codeApi.sendCode);
  const form = useRef<FormHandle>(null);
  const { code: confirmed = '', sentAt = 0 } = context.formData;

  const resend: ComponentProps<typeof AppResendCode>['onResend'] = async () => {
    const readCode = () => form.current?.getValues().code;
    const before = readCode();
    const reply = await context.resendCode(send);
    // The SMS may be there before the answer: what was typed meanwhile belongs to the new code.
    if (reply.ok && readCode() === before) form.current?.reset({ code: '' });
    return reply;
  };

  const refused = errorMessage !== null;
  const forgetRefusal = (code: string) => {
    if (!refused) return;
    onForget();
    // Forgets that the form was sent: a new code would be called too short while it is typed.
    form.current?.reset({ code });
  };

  return (
    <AppForm
      formRef={form}
      initialValues={{ code: confirmed }}
      validationSchema={v.object({ code: authSchemas.code() })}
      onSubmit={({ code }) => context.verifyCode(check, code)}
    >
      <FailureLine message={errorMessage} />
      <AppCodeField refused={refused} onEdited={forgetRefusal} />
      <AppSubmitButton title={i18n.t('auth.verifyAction')} />
      <AppResendCode onResend={resend} sentAt={sentAt} />
    </AppForm>
  );
}
