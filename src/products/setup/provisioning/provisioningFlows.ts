import type { registrationApi } from '../../../core/api/endpoints/registrationApi';
import type { ApiFailure, ApiResponse } from '../../../core/api/response';
import { isPlainRecord } from '../../../core/model/records';
import type { PlainRecord, ResourceId } from '../../../core/model/types';
import type { localRegistrationApi } from './localRegistrationApi';
import {
  pollProvisioning,
  type ProvisioningCancelled,
  type ProvisioningDecision,
  type ProvisioningFailed,
  type ProvisioningPoll,
  type ProvisioningPollResult,
} from './pollProvisioning';
import type { ProvisioningRequest, ProvisioningRuntime } from './provisioningRuntime';
import {
  PROVISIONING_ERROR as ERROR,
  PROVISIONING_PHASE,
  PROVISIONING_TIMING as TIMING,
  type ProvisioningError,
} from './provisioningState';

/** What a device says of itself. The service gets it as it came; only `mac_address` must be there. */
export type ModuleInfo = PlainRecord;

/** "legacy" devices neither list networks nor tell how a test went, and leave at once with the Wi-Fi. */
export type FirmwareType = 'mqtt' | 'legacy';

export interface ConnectionDiscoveryResult {
  moduleInfo: ModuleInfo;
  firmwareType: FirmwareType;
}

type Timing = Omit<ProvisioningPoll<never, never>, 'request' | 'evaluate'>;

const CONNECT: Timing = {
  phase: PROVISIONING_PHASE.CONNECTING,
  deadlineMs: TIMING.CONNECTION_DEADLINE_MS,
  requestTimeoutMs: TIMING.LOCAL_REQUEST_TIMEOUT_MS,
  retry: {
    initialDelayMs: TIMING.INITIAL_RETRY_MS,
    maximumDelayMs: TIMING.CONNECTION_RETRY_MS,
    backoffFactor: 1.5,
  },
  timeoutCode: ERROR.CONNECTION_TIMEOUT,
};
const VALIDATE: Timing = {
  phase: PROVISIONING_PHASE.VALIDATING,
  initialDelayMs: TIMING.VALIDATION_RETRY_MS,
  deadlineMs: TIMING.VALIDATION_DEADLINE_MS,
  requestTimeoutMs: TIMING.LOCAL_REQUEST_TIMEOUT_MS,
  retry: { initialDelayMs: TIMING.VALIDATION_RETRY_MS },
  timeoutCode: ERROR.VALIDATION_TIMEOUT,
};
const REGISTER: Timing = {
  phase: PROVISIONING_PHASE.REGISTERING,
  deadlineMs: TIMING.REGISTRATION_DEADLINE_MS,
  requestTimeoutMs: TIMING.CLOUD_REQUEST_TIMEOUT_MS,
  retry: {
    initialDelayMs: TIMING.REGISTRATION_INITIAL_RETRY_MS,
    maximumDelayMs: TIMING.REGISTRATION_RETRY_MS,
    backoffFactor: 1.5,
  },
  timeoutCode: ERROR.REGISTRATION_TIMEOUT,
};
const CONFIRM: Timing = {
  phase: PROVISIONING_PHASE.CONFIRMING,
  deadlineMs: TIMING.CONFIRMATION_DEADLINE_MS,
  requestTimeoutMs: TIMING.CLOUD_REQUEST_TIMEOUT_MS,
  retry: {
    initialDelayMs: TIMING.INITIAL_RETRY_MS,
    maximumDelayMs: TIMING.CONFIRMATION_RETRY_MS,
    backoffFactor: 1.5,
  },
  timeoutCode: ERROR.CONFIRMATION_TIMEOUT,
};
const CLEAN_UP: Timing = {
  phase: PROVISIONING_PHASE.RECOVERING,
  deadlineMs: TIMING.CLEANUP_DEADLINE_MS,
  requestTimeoutMs: TIMING.CLOUD_REQUEST_TIMEOUT_MS,
  retry: {
    initialDelayMs: TIMING.INITIAL_RETRY_MS,
    maximumDelayMs: TIMING.CLEANUP_RETRY_MS,
    backoffFactor: 2,
  },
  timeoutCode: ERROR.CLEANUP_FAILED,
};

const RETRY = { type: 'retry' } as const;
const failed = (errorCode: ProvisioningError) => ({ type: 'failure', errorCode }) as const;

type AccessPoint = Pick<typeof localRegistrationApi, 'getModuleInfo' | 'getStatus'>;

/** Finds the device on its own network, and learns what it is and which firmware it runs. */
export function runConnectionDiscovery(
  runtime: ProvisioningRuntime,
  { localUrl, getModuleInfo, getStatus }: AccessPoint & { localUrl: string },
): Promise<ProvisioningPollResult<ConnectionDiscoveryResult>> {
  /** Both calls share the time of one request. */
  async function ask(request: ProvisioningRequest): Promise<Discovered | ApiFailure> {
    const module = await getModuleInfo(localUrl, request);
    if (!module.ok) return module;
    const moduleInfo = isPlainRecord(module.data) ? module.data : {};
    if (!moduleInfo['mac_address']) return { moduleInfo: null };
    return { moduleInfo, answer: await getStatus(localUrl, request) };
  }
  return pollProvisioning(runtime, { ...CONNECT, request: ask, evaluate: judgeDiscovery });
}

type Discovered = { moduleInfo: null } | { moduleInfo: ModuleInfo; answer: ApiResponse };

function judgeDiscovery(
  found: Discovered | ApiFailure,
): ProvisioningDecision<ConnectionDiscoveryResult> {
  if (!('moduleInfo' in found)) return RETRY;
  if (!found.moduleInfo) return failed(ERROR.INVALID_RESPONSE);
  const { moduleInfo, answer } = found;
  if (answer.status === 404) {
    return { type: 'success', data: { moduleInfo, firmwareType: 'legacy' } };
  }
  if (!answer.ok) return RETRY;
  return typeof statusOf(answer) === 'string'
    ? { type: 'success', data: { moduleInfo, firmwareType: 'mqtt' } }
    : failed(ERROR.INVALID_RESPONSE);
}

const statusOf = ({ data }: ApiResponse): unknown => (isPlainRecord(data) ? data['status'] : null);

/** Watches the device try the Wi-Fi that it was given. */
export async function runWifiValidation(
  runtime: ProvisioningRuntime,
  { localUrl, getStatus }: Pick<AccessPoint, 'getStatus'> & { localUrl: string },
): Promise<ProvisioningPollResult<unknown>> {
  let isHeard = false;
  const result = await pollProvisioning(runtime, {
    ...VALIDATE,
    request: (request) => getStatus(localUrl, request),
    evaluate(answer) {
      isHeard = answer.ok;
      if (!answer.ok) return RETRY;
      switch (statusOf(answer)) {
        case 'success':
          return { type: 'success', data: answer.data };
        case 'failed':
          return failed(ERROR.VALIDATION_FAILED);
        case 'idle':
        case 'testing':
          return RETRY;
        default:
          return failed(ERROR.INVALID_RESPONSE);
      }
    },
  });
  if (result.ok || result.cancelled || !result.timedOut || isHeard) return result;
  // A device that joined closes its own network, and phones leave one without internet by themselves.
  // Whether it joined shows when it is registered.
  return { ok: true, data: null, response: null };
}

/** What a refusal of the service says, or null when another try may help. */
function knownRegistrationFailure(answer: ApiResponse): ProvisioningError | null {
  if (answer.status === 401) return ERROR.UNAUTHORIZED;
  if (answer.status !== 403) return null;
  switch (statusOf(answer)) {
    case 0:
      return ERROR.DUPLICATE;
    case 3:
    case 4:
      return ERROR.EXPIRED;
    case 6:
      return ERROR.NON_SMART;
    default:
      return ERROR.FORBIDDEN;
  }
}

function judgeRefusal(answer: ApiFailure): ProvisioningDecision<never> {
  const errorCode = knownRegistrationFailure(answer);
  return errorCode ? failed(errorCode) : RETRY;
}

/** The service's record of a device, of which only this much is read here. */
type CreatedRegistration = PlainRecord & { pk: ResourceId };

const isCreated = (data: unknown): data is CreatedRegistration =>
  isPlainRecord(data) && (typeof data['pk'] === 'number' || typeof data['pk'] === 'string');

function judgeCreation(answer: ApiResponse): ProvisioningDecision<CreatedRegistration> {
  if (answer.status === 404) return { type: 'retry', errorCode: ERROR.NOT_ON_WIFI };
  if (!answer.ok) return judgeRefusal(answer);
  return isCreated(answer.data)
    ? { type: 'success', data: answer.data }
    : failed(ERROR.INVALID_RESPONSE);
}

function judgeConfirmation(answer: ApiResponse): ProvisioningDecision<PlainRecord> {
  if (!answer.ok) return judgeRefusal(answer);
  const registration = isPlainRecord(answer.data) ? answer.data : {};
  const { device } = registration;
  const isOnline = isPlainRecord(device) ? device['is_online'] : null;
  if (typeof isOnline !== 'boolean') return failed(ERROR.INVALID_RESPONSE);
  return isOnline ? { type: 'success', data: registration } : RETRY;
}

type Cloud = Pick<
  typeof registrationApi,
  'createRegistration' | 'getRegistration' | 'deleteRegistration'
>;

export interface NewDevice {
  moduleInfo: ModuleInfo;
  familyPK: ResourceId;
  /** The id that the device got together with the Wi-Fi. */
  regID: string;
}

export type CloudRegistrationResult =
  | { ok: true; data: PlainRecord; response: unknown; registration: PlainRecord }
  | (ProvisioningFailed & {
      /** Set after an attempt to take the registration back. */
      originalErrorCode?: ProvisioningError;
      registration?: CreatedRegistration;
    })
  | ProvisioningCancelled;

/** Puts the device into the home and waits until it is online. One that never is, is taken back. */
export async function runCloudRegistration(
  runtime: ProvisioningRuntime,
  {
    moduleInfo,
    familyPK,
    regID,
    createRegistration,
    getRegistration,
    deleteRegistration,
  }: Cloud & NewDevice,
): Promise<CloudRegistrationResult> {
  const body = { module_info: moduleInfo, family_pk: familyPK, reg_id: regID };
  const created = await pollProvisioning(runtime, {
    ...REGISTER,
    request: (request: ProvisioningRequest) => createRegistration(body, request),
    evaluate: judgeCreation,
  });
  if (!created.ok) return created;

  const registration = created.data;
  const confirmed = await pollProvisioning(runtime, {
    ...CONFIRM,
    request: (request: ProvisioningRequest) => getRegistration(registration.pk, request),
    evaluate: judgeConfirmation,
  });
  if (confirmed.ok) return { ...confirmed, registration: confirmed.data };
  if (confirmed.cancelled) return confirmed;
  const { errorCode } = confirmed;
  // Whoever may not ask about the device may not delete it either.
  if (errorCode === ERROR.UNAUTHORIZED || errorCode === ERROR.FORBIDDEN) return confirmed;
  const isGone = await cleanupRegistration(runtime, registration.pk, deleteRegistration);
  return {
    ok: false,
    errorCode: isGone ? errorCode : ERROR.CLEANUP_FAILED,
    originalErrorCode: errorCode,
    registration,
  };
}

async function cleanupRegistration(
  runtime: ProvisioningRuntime,
  pk: ResourceId,
  deleteRegistration: Cloud['deleteRegistration'],
): Promise<boolean> {
  const { ok } = await pollProvisioning(runtime, {
    ...CLEAN_UP,
    request: (request) => deleteRegistration(pk, request),
    evaluate: (answer): ProvisioningDecision<true> =>
      answer.ok || answer.status === 404 ? { type: 'success', data: true } : RETRY,
  });
  return ok;
}
