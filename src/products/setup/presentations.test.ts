import { expect, it } from 'vitest';
import { i18n } from '../../i18n/i18n';
import { createProvisioningState, type ProvisioningState } from './provisioning/provisioningState';
import { resolveRegistrationPresentation } from './registrationPresentation';
import { resolveValidationPresentation } from './validationPresentation';

const state = (patch: Partial<ProvisioningState>): ProvisioningState => ({
  ...createProvisioningState('registering'),
  ...patch,
});
const offline = { status: 'paused', pauseReason: 'network_unavailable' } as const;

it.each<[Partial<ProvisioningState>, object]>([
  [{}, { progress: 0.1, bodyKey: 'products.registrationProgressHint' }],
  [{ progress: 0.95 }, { progress: 0.475 }],
  [{ errorCode: 'not_on_wifi', progress: 0.3 }, { adviceKey: 'products.registeringAdvice' }],
  [{ errorCode: 'not_on_wifi', progress: 0.4 }, { adviceKey: 'products.deviceNotYetOnWifi' }],
  [
    { phase: 'confirming', progress: 0.5, ...offline },
    {
      progress: expect.closeTo(0.725),
      bodyKey: 'products.provisioningPaused',
      adviceKey: 'products.offlineAdvice',
    },
  ],
  [{ phase: 'recovering' }, { progress: 0.9, titleKey: 'products.registrationDeleting' }],
  [
    { status: 'failed', errorCode: 'duplicate' },
    { progress: 1, terminal: true, success: false, icon: 'content-copy' },
  ],
  [
    { status: 'failed', errorCode: 'client_error' },
    { icon: 'alert-circle-outline', bodyKey: 'products.registrationUnsuccessful' },
  ],
  // The outcome counts, whatever the phase was.
  [
    { status: 'succeeded', phase: 'confirming' },
    { terminal: true, success: true, progress: 1 },
  ],
  [
    { status: 'succeeded', data: { zone: { name: 'اتاق خواب' }, device: { is_online: true } } },
    { body: i18n.t('products.registeredInRoom', { room: 'اتاق خواب' }), adviceKey: null },
  ],
  [
    { status: 'succeeded', data: { device: { needs_firmware_update: true } } },
    { bodyKey: 'products.registeredInHome', adviceKey: 'products.registrationSuccessHint' },
  ],
])('says how the registration stands: %j', (patch, expected) => {
  expect(resolveRegistrationPresentation(state(patch))).toMatchObject(expected);
});

it.each<[Partial<ProvisioningState>, object]>([
  [{ phase: 'validating' }, { progress: 0.1, bodyKey: 'products.validationTestingHint' }],
  [
    { phase: 'waiting_restart', progress: 0 },
    { progress: 1, icon: 'restart' },
  ],
  [
    { phase: 'waiting_restart', ...offline },
    { icon: 'restart', bodyKey: 'products.provisioningPaused' },
  ],
  [
    { status: 'failed', errorCode: 'validation_timeout', progress: 1 },
    { bodyKey: 'products.validationFailHint', adviceKey: null },
  ],
  [
    { status: 'failed', errorCode: 'invalid_response', progress: 1 },
    { bodyKey: 'products.provisioningInvalidResponse' },
  ],
])('says how the test of the Wi-Fi stands: %j', (patch, expected) => {
  expect(resolveValidationPresentation(state(patch))).toMatchObject(expected);
});
