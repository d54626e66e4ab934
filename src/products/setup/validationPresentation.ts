import type { StepPresentation } from './ProgressStep';
import {
  PROVISIONING_ERROR,
  PROVISIONING_PHASE,
  PROVISIONING_STATUS,
  type ProvisioningState,
} from './provisioning/provisioningState';

const LEAST_PROGRESS = 0.1;

/** What people see while the device tries the home's Wi-Fi. */
export function resolveValidationPresentation(state: ProvisioningState): StepPresentation {
  const isRestarting = state.phase === PROVISIONING_PHASE.WAITING_RESTART;
  const progress = isRestarting ? 1 : Math.max(LEAST_PROGRESS, state.progress);
  if (state.status === PROVISIONING_STATUS.SUCCEEDED) {
    return {
      progress,
      icon: 'wifi-check',
      titleKey: 'products.validationSuccessTitle',
      bodyKey: 'products.validationSuccessHint',
      adviceKey: null,
    };
  }
  if (state.status === PROVISIONING_STATUS.FAILED) {
    return {
      progress,
      icon: 'wifi-alert',
      titleKey: 'products.validationFailTitle',
      bodyKey:
        state.errorCode === PROVISIONING_ERROR.INVALID_RESPONSE
          ? 'products.provisioningInvalidResponse'
          : 'products.validationFailHint',
      adviceKey: null,
    };
  }
  const isPaused = state.status === PROVISIONING_STATUS.PAUSED;
  if (isRestarting) {
    return {
      progress,
      icon: 'restart',
      titleKey: 'products.provisioningRestartingTitle',
      bodyKey: isPaused ? 'products.provisioningPaused' : 'products.provisioningRestartingHint',
      adviceKey: 'products.restartingAdvice',
    };
  }
  return {
    progress,
    icon: 'wifi-sync',
    titleKey: 'products.validationTestingTitle',
    bodyKey: isPaused ? 'products.provisioningPaused' : 'products.validationTestingHint',
    adviceKey: isPaused ? 'products.connectionPausedAdvice' : 'products.validationAdvice',
  };
}
