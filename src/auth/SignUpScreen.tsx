import { StyleSheet, View } from 'react-native';
import { CODE_REASON } from '../core/api/endpoints/codeApi';
import { useStore } from '../core/shapes/useStore';
import { i18n } from '../i18n/i18n';
import { AppWizardStepIndicator } from '../ui/form/AppWizardStepIndicator';
import { AuthPage } from './page/AuthPage';
import { CodeForm } from './phoneCode/CodeForm';
import { SentTo } from './phoneCode/SentTo';
import { useCodeWizard } from './phoneCode/useCodeWizard';
import { PhoneNumberStep } from './signUp/PhoneNumberStep';
import { SignupStep } from './signUp/SignupStep';

const STEPS = [
  { title: 'auth.signupTitle', subtitle: 'auth.signupSubtitle', Step: PhoneNumberStep },
  { title: 'auth.verifyTitle', subtitle: 'auth.verifySubtitle', Step: CodeForm },
  { title: 'auth.finalizeTitle', subtitle: 'auth.finalizeSubtitle', Step: SignupStep },
] as const;

export function SignUpScreen() {
  const wizard = useCodeWizard(CODE_REASON.SIGN_UP);
  const { step, formData } = useStore(wizard);
  const { title, subtitle, Step } = STEPS[step];
  const context = { ...wizard, formData };
  return (
    <AuthPage
      title={i18n.t(title)}
      subtitle={i18n.t(subtitle)}
      onBack={step > 0 ? wizard.previousStep : undefined}
      underTitle={step === 1 ? <SentTo context={context} /> : null}
    >
      <View style={styles.indicator}>
        <AppWizardStepIndicator
          steps={STEPS.map((each) => ({ title: i18n.t(each.title) }))}
          current={step}
          showTitle={false}
        />
      </View>
      <Step context={context} />
    </AuthPage>
  );
}

const styles = StyleSheet.create({
  indicator: { width: '100%', paddingHorizontal: 20, paddingVertical: 8 },
});
