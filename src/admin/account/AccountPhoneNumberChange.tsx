import { useNavigation } from '@react-navigation/native';
import { AuthPage } from '../../auth/page/AuthPage';
import { CodeFields } from '../../auth/phoneCode/CodeForm';
import type { VerifyCode } from '../../auth/phoneCode/codeWizard';
import { SentTo } from '../../auth/phoneCode/SentTo';
import { PhoneStep } from '../../auth/phoneCode/PhoneStep';
import { useCodeWizard } from '../../auth/phoneCode/useCodeWizard';
import { useCountries } from '../../auth/useCountries';
import { CODE_REASON } from '../../core/api/endpoints/codeApi';
import { userApi } from '../../core/api/endpoints/userApi';
import { useWrite } from '../../core/api/useWrite';
import { useStore } from '../../core/shapes/useStore';
import { i18n } from '../../i18n/i18n';
import { responseMessage, showAppMessage } from '../../ui/dialogs/flash';
import { AppRequestState } from '../../ui/state/AppRequestState';

/** The new number proves itself by a code before it counts. */
export function AccountPhoneNumberChange() {
  const navigation = useNavigation();
  const { countries, waiting } = useCountries();
  const wizard = useCodeWizard(CODE_REASON.PHONE_NUMBER_CHANGE);
  const { step, formData } = useStore(wizard);
  const change = useWrite(userApi.phoneNumberChange, {
    action: i18n.t('account.changePhoneNumber'),
  });
  const context = { ...wizard, formData };

  const finish: VerifyCode = async (body) => {
    const reply = await change.request(body);
    if (reply.ok) {
      const message = responseMessage(reply.data, i18n.t('account.phoneNumberChanged'));
      showAppMessage({ message, type: 'success' });
      if (navigation.isFocused()) navigation.goBack();
    }
    return reply;
  };

  if (!countries) {
    return (
      <AuthPage title={i18n.t('account.changePhoneNumber')}>
        <AppRequestState {...waiting} />
      </AuthPage>
    );
  }
  if (step === 0) {
    return (
      <AuthPage
        title={i18n.t('account.changePhoneNumber')}
        subtitle={i18n.t('account.changePhoneSubtitle')}
      >
        <PhoneStep context={context} countries={countries} />
      </AuthPage>
    );
  }
  return (
    <AuthPage
      title={i18n.t('auth.verifyTitle')}
      subtitle={i18n.t('auth.verifySubtitle')}
      onBack={() => {
        change.reset();
        wizard.previousStep();
      }}
      underTitle={<SentTo context={context} />}
    >
      <CodeFields
        context={context}
        check={finish}
        errorMessage={change.errorMessage}
        onForget={change.reset}
      />
    </AuthPage>
  );
}
