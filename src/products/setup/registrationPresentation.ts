import { isPlainRecord } from '../../core/model/records';
import { i18n } from '../../i18n/i18n';
import type { StepPresentation } from './ProgressStep';
import {
  PROVISIONING_ERROR,
  PROVISIONING_PAUSE,
  PROVISIONING_PHASE,
  PROVISIONING_STATUS,
  type ProvisioningError,
  type ProvisioningState,
} from './provisioning/provisioningState';

export interface RegistrationPresentation extends StepPresentation {
  terminal: boolean;
  success: boolean;
}

type Failure = Pick<StepPresentation, 'bodyKey'> &
  Partial<Pick<StepPresentation, 'icon' | 'adviceKey'>>;

const FAILURES: Partial<Record<ProvisioningError, Failure>> = {
  [PROVISIONING_ERROR.UNAUTHORIZED]: {
    icon: 'shield-alert-outline',
    bodyKey: 'products.registrationUnauthorized',
    adviceKey: 'products.supportAdvice',
  },
  [PROVISIONING_ERROR.FORBIDDEN]: {
    bodyKey: 'requestState.permissionMessage',
    adviceKey: 'products.forbiddenAdvice',
  },
  [PROVISIONING_ERROR.DUPLICATE]: {
    icon: 'content-copy',
    bodyKey: 'products.registrationDuplicate',
    adviceKey: 'products.duplicateAdvice',
  },
  [PROVISIONING_ERROR.NON_SMART]: { icon: 'chip', bodyKey: 'products.registrationNonSmart' },
  [PROVISIONING_ERROR.EXPIRED]: {
    icon: 'timer-sand-empty',
    bodyKey: 'products.registrationExpired',
    adviceKey: 'products.supportAdvice',
  },
  [PROVISIONING_ERROR.INVALID_RESPONSE]: { bodyKey: 'products.provisioningInvalidResponse' },
  [PROVISIONING_ERROR.NOT_ON_WIFI]: {
    icon: 'wifi-alert',
    bodyKey: 'products.deviceNotOnWifi',
    adviceKey: 'products.deviceNotOnWifiAdvice',
  },
  [PROVISIONING_ERROR.REGISTRATION_TIMEOUT]: {
    bodyKey: 'products.provisioningRegistrationTimeout',
    adviceKey: 'products.registrationTimeoutAdvice',
  },
  [PROVISIONING_ERROR.CONFIRMATION_TIMEOUT]: {
    bodyKey: 'products.provisioningConfirmationTimeout',
    adviceKey: 'products.confirmationTimeoutAdvice',
  },
  [PROVISIONING_ERROR.CLEANUP_FAILED]: { bodyKey: 'products.provisioningCleanupFailed' },
};

/** The share of the allowed time within which most devices appear. */
const USUAL_SHARE = 0.4;

/** Whether the device is missing for so long that its Wi-Fi was probably mistyped. */
export const mayHaveWrongWifi = ({ errorCode, progress }: ProvisioningState): boolean =>
  errorCode === PROVISIONING_ERROR.NOT_ON_WIFI && progress >= USUAL_SHARE;

/** What people see while the device is put into the home. */
export function resolveRegistrationPresentation(
  state: ProvisioningState,
): RegistrationPresentation {
  if (state.status === PROVISIONING_STATUS.SUCCEEDED) {
    return {
      terminal: true,
      success: true,
      progress: 1,
      icon: 'check-circle',
      titleKey: 'products.registrationSuccessTitle',
      ...presentRegistered(state.data),
    };
  }
  if (state.status === PROVISIONING_STATUS.FAILED) {
    return {
      terminal: true,
      success: false,
      progress: 1,
      icon: 'alert-circle-outline',
      titleKey: 'products.registrationFailTitle',
      adviceKey: null,
      ...((state.errorCode && FAILURES[state.errorCode]) ?? {
        bodyKey: 'products.registrationUnsuccessful',
      }),
    };
  }
  return { terminal: false, success: false, ...presentWait(state) };
}

/** Where the service has put the device, and whether it asks for an update. */
function presentRegistered(
  registration: unknown,
): Pick<StepPresentation, 'body' | 'bodyKey' | 'adviceKey'> {
  const { zone, device } = isPlainRecord(registration) ? registration : {};
  const room = isPlainRecord(zone) && typeof zone['name'] === 'string' ? zone['name'] : '';
  const isOutdated = isPlainRecord(device) && device['needs_firmware_update'] === true;
  return {
    body: room && i18n.t('products.registeredInRoom', { room }),
    bodyKey: 'products.registeredInHome',
    adviceKey: isOutdated ? 'products.registrationSuccessHint' : null,
  };
}

function presentWait(state: ProvisioningState): StepPresentation {
  const wait = waitIn(state);
  if (state.status !== PROVISIONING_STATUS.PAUSED) return wait;
  const isOffline = state.pauseReason === PROVISIONING_PAUSE.NETWORK_UNAVAILABLE;
  return {
    ...wait,
    bodyKey: 'products.provisioningPaused',
    adviceKey: isOffline ? 'products.offlineAdvice' : null,
  };
}

function waitIn(state: ProvisioningState): StepPresentation {
  const { phase, progress } = state;
  if (phase === PROVISIONING_PHASE.CONFIRMING) {
    return {
      progress: 0.55 + progress * 0.35,
      icon: 'check-decagram-outline',
      titleKey: 'products.registrationProgressTitle',
      bodyKey: 'products.provisioningConfirming',
      adviceKey: 'products.confirmingAdvice',
    };
  }
  if (phase === PROVISIONING_PHASE.RECOVERING) {
    return {
      progress: 0.9,
      icon: 'close-circle-outline',
      titleKey: 'products.registrationDeleting',
      bodyKey: 'products.provisioningRecovering',
      adviceKey: 'products.recoveringAdvice',
    };
  }
  return {
    progress: Math.max(0.1, progress * 0.5),
    icon: 'lan-connect',
    titleKey: 'products.registrationProgressTitle',
    bodyKey: 'products.registrationProgressHint',
    adviceKey: mayHaveWrongWifi(state)
      ? 'products.deviceNotYetOnWifi'
      : 'products.registeringAdvice',
  };
}
