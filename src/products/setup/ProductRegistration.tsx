import { CommonActions, useNavigation } from '@react-navigation/native';
import { sameID } from '../../core/model/records';
import { routes } from '../../core/routes';
import {
  useFamilyOperations,
  useFamilySelection,
} from '../../core/selection/SelectedFamilyProvider';
import { i18n } from '../../i18n/i18n';
import { showAppMessage } from '../../ui/dialogs/flash';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { ProgressStep } from './ProgressStep';
import { PROVISIONING_NETWORK_MODE } from './provisioning/availability';
import type { NewDevice } from './provisioning/provisioningFlows';
import {
  PROVISIONING_ERROR,
  PROVISIONING_PHASE,
  type ProvisioningError,
} from './provisioning/provisioningState';
import { useProvisioningTask } from './provisioning/useProvisioningTask';
import { mayHaveWrongWifi, resolveRegistrationPresentation } from './registrationPresentation';
import { registrationTask } from './setupTasks';

/** These lie in the device itself: another try would end the same way. */
const REFUSALS: readonly (ProvisioningError | null)[] = [
  PROVISIONING_ERROR.DUPLICATE,
  PROVISIONING_ERROR.NON_SMART,
  PROVISIONING_ERROR.EXPIRED,
];

interface Props extends NewDevice {
  resetStep: () => void;
  /** Leads to the device's own network, and there to the Wi-Fi of the home. */
  enterWifiAgain: () => void;
}

/** Puts the device into the home for which the set-up began, and into no other. */
export function ProductRegistration({
  moduleInfo,
  regID,
  familyPK,
  resetStep,
  enterWifiAgain,
}: Props) {
  const navigation = useNavigation();
  const { refreshSelectedFamily } = useFamilyOperations();
  const isInitialized = useFamilySelection(({ initialized }) => initialized);
  const isSelected = useFamilySelection(({ selectedFamily }) =>
    sameID(selectedFamily?.pk, familyPK),
  );
  const { state, restart } = useProvisioningTask({
    enabled: isInitialized && isSelected,
    initialPhase: PROVISIONING_PHASE.REGISTERING,
    networkMode: PROVISIONING_NETWORK_MODE.INTERNET,
    operationKey: `${familyPK}:${regID}`,
    task: registrationTask({ moduleInfo, regID, familyPK }, () => void refreshSelectedFamily()),
  });
  const { terminal, success, ...presentation } = resolveRegistrationPresentation(state);

  function goHome() {
    navigation.dispatch(CommonActions.reset({ index: 0, routes: [{ name: routes.TABS }] }));
  }

  function wayOn() {
    if (mayHaveWrongWifi(state)) {
      return { title: i18n.t('products.enterWifiAgain'), onPress: enterWifiAgain };
    }
    if (!terminal) return null;
    if (success) return { title: i18n.t('products.goToHome'), onPress: goHome };
    const onPress = REFUSALS.includes(state.errorCode) ? resetStep : restart;
    return { title: i18n.t('products.tryAgain'), onPress };
  }

  if (isInitialized && !isSelected) return <OtherHome familyPK={familyPK} />;
  return <ProgressStep {...presentation} status={state.status} action={wayOn()} />;
}

/** Another home has come to the screen since the set-up began. */
function OtherHome({ familyPK }: Pick<Props, 'familyPK'>) {
  const { loadFamily, clearFamilySelectionError } = useFamilyOperations();
  const isLoading = useFamilySelection(({ status }) => status === 'switching');

  async function openItsHome(): Promise<void> {
    const { ok } = await loadFamily({ pk: familyPK, name: '' });
    if (ok) return;
    clearFamilySelectionError();
    showAppMessage({ message: i18n.t('home.familySwitchFailedTitle'), type: 'danger' });
  }

  return (
    <AppRequestState
      state={isLoading ? 'loading' : 'empty'}
      icon="home"
      title={i18n.t('products.otherHomeTitle')}
      message={i18n.t('products.registrationFamilyRequired')}
      onRetry={isLoading ? undefined : () => void openItsHome()}
      retryLabel={i18n.t('products.openItsHome')}
      retryIcon={null}
    />
  );
}
