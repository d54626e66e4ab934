import { registrationApi } from '../../core/api/endpoints/registrationApi';
import { liveHome } from '../../core/family/liveHome';
import { sessionStore } from '../../core/session/sessionStore';
import { localRegistrationApi } from './provisioning/localRegistrationApi';
import type { ProvisioningCancelled, ProvisioningFailed } from './provisioning/pollProvisioning';
import {
  type ConnectionDiscoveryResult,
  type NewDevice,
  runCloudRegistration,
  runConnectionDiscovery,
  runWifiValidation,
} from './provisioning/provisioningFlows';
import type { ProvisioningRuntime } from './provisioning/provisioningRuntime';
import { PROVISIONING_PHASE, PROVISIONING_TIMING } from './provisioning/provisioningState';
import type { ProvisioningTask } from './provisioning/provisioningTask';

/** Says why it failed, unless nobody waits for it any more. */
function settleFailure(
  runtime: ProvisioningRuntime,
  result: ProvisioningFailed | ProvisioningCancelled,
): void {
  if (!result.cancelled) runtime.fail(result.errorCode, result);
}

/** Finds the device on its own network. */
export const connectionTask =
  (localUrl: string, onFound: (found: ConnectionDiscoveryResult) => void): ProvisioningTask =>
  async (runtime) => {
    const result = await runConnectionDiscovery(runtime, { localUrl, ...localRegistrationApi });
    if (!runtime.isCurrent()) return;
    if (!result.ok) return settleFailure(runtime, result);
    runtime.succeed(result.data);
    onFound(result.data);
  };

/** Follows the device's own test of the Wi-Fi, and gives it the time to start anew. */
export const validationTask =
  (localUrl: string, onJoined: () => void): ProvisioningTask =>
  async (runtime) => {
    const result = await runWifiValidation(runtime, { localUrl, ...localRegistrationApi });
    if (!runtime.isCurrent()) return;
    if (!result.ok) return settleFailure(runtime, result);
    runtime.transition(PROVISIONING_PHASE.WAITING_RESTART, { progress: 1 });
    if (!(await runtime.wait(PROVISIONING_TIMING.DEVICE_RESTART_DELAY_MS))) return;
    runtime.succeed(result.data);
    onJoined();
  };

/** Puts the device into the home. `refreshHome` is called when the home may hold more than it shows. */
export const registrationTask =
  (device: NewDevice, refreshHome: () => void): ProvisioningTask =>
  async (runtime) => {
    const { generation } = sessionStore.getSnapshot();

    const createRegistration: typeof registrationApi.createRegistration = async (...request) => {
      const reply = await registrationApi.createRegistration(...request);
      // Somebody left before the answer came: the service may have put the device into the home.
      if (!runtime.isCurrent() && sessionStore.isCurrent(generation)) refreshHome();
      return reply;
    };

    const result = await runCloudRegistration(runtime, {
      ...device,
      ...registrationApi,
      createRegistration,
    });
    if (!runtime.isCurrent()) return;
    if (!result.ok) {
      settleFailure(runtime, result);
      // The last answer about the device may have got lost: it may be in the home.
      if (!result.cancelled && result.timedOut) refreshHome();
      return;
    }
    runtime.succeed(result.registration);
    // A home without a room has just got its first one.
    if (!liveHome.device(result.registration['pk'])) refreshHome();
  };
