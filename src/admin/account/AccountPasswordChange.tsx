import { useNavigation } from '@react-navigation/native';
import * as v from 'valibot';
import { requestPasswordChange } from '../../auth/accountRequests';
import { FailureLine } from '../../auth/page/FailureLine';
import { AuthPage } from '../../auth/page/AuthPage';
import { authSchemas } from '../../auth/schemas';
import { useWrite } from '../../core/api/useWrite';
import { i18n } from '../../i18n/i18n';
import { responseMessage, showAppMessage } from '../../ui/dialogs/flash';
import { AppForm } from '../../ui/form/AppForm';
import { AppPasswordField } from '../../ui/form/AppPasswordField';
import { AppSubmitButton } from '../../ui/form/AppSubmitButton';

export function AccountPasswordChange() {
  const navigation = useNavigation();
  const { request, errorMessage } = useWrite(requestPasswordChange, {
    action: i18n.t('account.changePassword'),
  });

  async function save(passwords: Parameters<typeof requestPasswordChange>[0]) {
    const reply = await request(passwords);
    if (!reply.ok) return;
    const message = responseMessage(reply.data, i18n.t('account.passwordChanged'));
    showAppMessage({ message, type: 'success' });
    if (navigation.isFocused()) navigation.goBack();
  }

  return (
    <AuthPage
      title={i18n.t('account.changePassword')}
      subtitle={i18n.t('account.changePasswordSubtitle')}
    >
      <AppForm
        initialValues={{ passwordOld: '', passwordNew: '' }}
        validationSchema={v.object({
          passwordOld: authSchemas.password(),
          passwordNew: authSchemas.password(),
        })}
        onSubmit={save}
      >
        <FailureLine message={errorMessage} />
        <AppPasswordField
          name="passwordOld"
          iconName="lock"
          placeholder={i18n.t('form.currentPassword')}
          autoComplete="current-password"
        />
        <AppPasswordField
          name="passwordNew"
          iconName="lock-open"
          placeholder={i18n.t('form.newPassword')}
          autoComplete="new-password"
        />
        <AppSubmitButton title={i18n.t('public.save')} />
      </AppForm>
    </AuthPage>
  );
}
