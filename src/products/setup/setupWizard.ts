import { createGeneration } from '../../core/shapes/generation';
import { createStore, type ReadableStore } from '../../core/shapes/store';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import type { FirmwareType, ModuleInfo } from './provisioning/provisioningFlows';

export type SetupStep = 'blink' | 'connect' | 'wifi' | 'validate' | 'register';

export const STEP_TITLES: Record<SetupStep, PlainTextKey> = {
  blink: 'products.stepBlinkTitle',
  connect: 'products.stepConnectTitle',
  wifi: 'products.stepCredentialsTitle',
  validate: 'products.stepValidateTitle',
  register: 'products.stepRegisterTitle',
};

const STEPS: Record<FirmwareType, readonly SetupStep[]> = {
  legacy: ['blink', 'connect', 'wifi', 'register'],
  mqtt: ['blink', 'connect', 'wifi', 'validate', 'register'],
};

/** What the steps found out for the ones after them. */
interface Findings {
  moduleInfo: ModuleInfo;
  /** Until the device is found, the shorter set-up of older devices is assumed. */
  firmwareType: FirmwareType;
  /** Goes to the device with the Wi-Fi, and to the service with the device. */
  regID: string;
  /** The home's Wi-Fi, as far as it is known; null until the phone's own network was read. */
  ssid: string | null;
}

/** What an ended app needs to go on. */
export interface Progress extends Findings {
  current: number;
}

export interface SetupState extends Progress {
  /** Why the phone's network could not be read. */
  message: string | null;
  /** Somebody keeps the name of the Wi-Fi from the app. */
  isNameRefused: boolean;
}

export interface PhoneNetwork {
  ssid: string | null;
  isAllowed: boolean;
}

export interface SetupWizard extends ReadableStore<SetupState> {
  /** Reads the phone's own Wi-Fi, before the phone joins the device's. */
  loadNetworkInfo: () => Promise<void>;
  learn: (findings: Partial<Findings>) => void;
  /** Leaves a step for the next one. A second press finds another step and does nothing. */
  nextStep: (from: SetupStep) => void;
  goToStep: (step: SetupStep) => void;
  resetStep: () => void;
}

export const stepsOf = ({ firmwareType }: SetupState) => STEPS[firmwareType];

export function currentStep(state: SetupState): SetupStep {
  const steps = stepsOf(state);
  return steps[Math.min(state.current, steps.length - 1)] ?? 'blink';
}

/**
 * Leads a new device from its box to the home, or goes on with what was `begun`. `devicePrefix` begins
 * the names of such devices' networks.
 */
export function createSetupWizard(
  readNetwork: () => Promise<PhoneNetwork>,
  devicePrefix: string,
  begun?: Progress,
): SetupWizard {
  const readings = createGeneration();
  const store = createStore<SetupState>({
    current: 0,
    moduleInfo: {},
    firmwareType: 'legacy',
    regID: '',
    ssid: null,
    message: null,
    isNameRefused: false,
    ...begun,
  });
  const read = store.getSnapshot;
  const change = (patch: Partial<SetupState>) => store.publish({ ...read(), ...patch });
  /** Whoever begins anew is often still on the network of the device, which is not the home's. */
  const isOfDevice = (ssid: string) => devicePrefix !== '' && ssid.startsWith(devicePrefix);

  return {
    getSnapshot: read,
    subscribe: store.subscribe,

    async loadNetworkInfo() {
      const reading = readings.next();
      change({ ssid: null, message: null });
      const patch = await readNetwork().then(
        ({ ssid, isAllowed }) => ({
          ssid: ssid && !isOfDevice(ssid) ? ssid : '',
          isNameRefused: !isAllowed,
        }),
        (error: unknown) => ({ message: messageOf(error) }),
      );
      if (readings.isCurrent(reading)) change(patch);
    },

    learn: change,
    nextStep(from) {
      if (currentStep(read()) === from) change({ current: read().current + 1 });
    },
    goToStep: (step) => change({ current: stepsOf(read()).indexOf(step) }),
    resetStep: () => change({ current: 0 }),
  };
}

const messageOf = (error: unknown): string =>
  (error instanceof Error && error.message) || i18n.t('requestState.errorMessage');
