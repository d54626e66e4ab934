import { StackActions, useNavigation } from '@react-navigation/native';
import { CODE_REASON } from '../core/api/endpoints/codeApi';
import { routes } from '../core/routes';
import { useStore } from '../core/shapes/useStore';
import { i18n } from '../i18n/i18n';
import { AppRequestState } from '../ui/state/AppRequestState';
import { AuthPage } from './page/AuthPage';
import { CodeForm } from './phoneCode/CodeForm';
import { SentTo } from './phoneCode/SentTo';
import { useCodeWizard } from './phoneCode/useCodeWizard';
import { NewPasswordStep } from './recovery/NewPasswordStep';
import { PhoneStep } from './phoneCode/PhoneStep';
import { useCountries } from './useCountries';

const HEADERS = [
  { title: 'auth.recoverPhoneTitle', subtitle: 'auth.recoverPhoneSubtitle' },
  { title: 'auth.verifyTitle', subtitle: 'auth.verifySubtitle' },
  { title: 'auth.recoverPasswordTitle', subtitle: 'auth.recoverPasswordSubtitle' },
] as const;

export function PasswordRecover() {
  const navigation = useNavigation();
  const { countries, waiting } = useCountries();
  const wizard = useCodeWizard(CODE_REASON.PASSWORD_RECOVERY);
  const { step, formData } = useStore(wizard);
  const { title, subtitle } = HEADERS[step];
  const context = { ...wizard, formData };

  if (!countries) {
    return (
      <AuthPage title={i18n.t(title)}>
        <AppRequestState {...waiting} />
      </AuthPage>
    );
  }
  return (
    <AuthPage
      title={i18n.t(title)}
      subtitle={i18n.t(subtitle)}
      onBack={step > 0 ? wizard.previousStep : undefined}
      underTitle={step === 1 ? <SentTo context={context} /> : null}
    >
      {step === 0 ? <PhoneStep context={context} countries={countries} /> : null}
      {step === 1 ? <CodeForm context={context} /> : null}
      {step === 2 ? (
        <NewPasswordStep
          context={context}
          onDone={() => navigation.dispatch(StackActions.popTo(routes.LOGIN))}
        />
      ) : null}
    </AuthPage>
  );
}
