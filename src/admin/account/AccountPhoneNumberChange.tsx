import { useNavigation } from '@react-navigation/native';
import { AuthPage } from '../../auth/page/AuthPage';
import { CodeFields } from '../../auth/phoneCode/CodeForm';
import type { VerifyCode, WizardContext } from '../../auth/phoneCode/codeWizard';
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
  const { countries, waiting } = useCountries();
  const wizard = useCodeWizard(CODE_REASON.PHONE_NUMBER_CHANGE);
  const { step, formData } = useStore(wizard);
  const context = { ...wizard, formData };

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
      onBack={wizard.previousStep}
      underTitle={<SentTo context={context} />}
    >
      <ChangeStep context={context} />
    </AuthPage>
  );
}

function ChangeStep({ context }: { context: WizardContext }) {
  const navigation = useNavigation();
  const { request, errorMessage, reset, isWatched } = useWrite(userApi.phoneNumberChange, {
    action: i18n.t('account.changePhoneNumber'),
  });

  const change: VerifyCode = async (body) => {
    const reply = await request(body);
    if (reply.ok) {
      const message = responseMessage(reply.data, i18n.t('account.phoneNumberChanged'));
      showAppMessage({ message, type: 'success' });
      // Whoever has gone back a step may be typing another number.
      if (isWatched()) navigation.goBack();
    }
    return reply;
  };

  return (
    <CodeFields context={context} check={change} errorMessage={errorMessage} onForget={reset} />
  );
}
