import { beforeEach, expect, it, vi } from 'vitest';
import { registrationApi } from '../../core/api/endpoints/registrationApi';
import type { ApiResponse } from '../../core/api/response';
import { localRegistrationApi } from './provisioning/localRegistrationApi';
import { createProvisioningRuntime } from './provisioning/provisioningRuntime';
import { connectionTask, registrationTask, validationTask } from './setupTasks';

vi.mock(import('../../platform/buildSettings'));
vi.mock(import('../../platform/dataStore'));
vi.mock(import('../../platform/network'));
vi.mock(import('../../platform/secureStore'));
vi.mock(import('../../core/api/endpoints/registrationApi'));
vi.mock(import('./provisioning/localRegistrationApi'));

const ok = (data: unknown): ApiResponse => ({ ok: true, status: 200, data });
const device = { moduleInfo: { mac_address: 'A0' }, familyPK: 1, regID: 'one' };

beforeEach(() => {
  vi.useFakeTimers();
  vi.mocked(localRegistrationApi.getModuleInfo).mockResolvedValue(ok(device.moduleInfo));
  vi.mocked(localRegistrationApi.getStatus).mockResolvedValue(ok({ status: 'success' }));
  vi.mocked(registrationApi.createRegistration).mockResolvedValue(ok({ pk: 40 }));
  const online = ok({ pk: 40, device: { is_online: true } });
  vi.mocked(registrationApi.getRegistration).mockResolvedValue(online);
});

it('goes on with what it found, and not for somebody who has left', async () => {
  const onFound = vi.fn();
  const found = { moduleInfo: device.moduleInfo, firmwareType: 'mqtt' };
  await connectionTask('http://device.test', onFound)(createProvisioningRuntime());
  expect(onFound).toHaveBeenCalledExactlyOnceWith(found);

  const runtime = createProvisioningRuntime();
  const late = connectionTask('http://device.test', onFound)(runtime);
  runtime.dispose();
  await late;
  expect(onFound).toHaveBeenCalledTimes(1);
});

it('gives a device that has joined the Wi-Fi the time to start anew', async () => {
  const onJoined = vi.fn();
  const runtime = createProvisioningRuntime();
  const task = validationTask('http://device.test', onJoined)(runtime);
  await vi.advanceTimersByTimeAsync(3400);
  expect(runtime.getState()).toMatchObject({ phase: 'waiting_restart', progress: 1 });
  expect(onJoined).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(100);
  await task;
  expect(onJoined).toHaveBeenCalledTimes(1);
});

it('reads the home again when it may hold more than it shows', async () => {
  // The home had no room, so the device stands in one that nobody knows here.
  const refreshHome = vi.fn();
  const runtime = createProvisioningRuntime();
  await registrationTask(device, refreshHome)(runtime);
  expect(runtime.getState().status).toBe('succeeded');
  expect(refreshHome).toHaveBeenCalledTimes(1);

  // Somebody leaves while the service is asked.
  let answer = (_: ApiResponse) => {};
  vi.mocked(registrationApi.createRegistration).mockReturnValue(
    new Promise((resolve) => (answer = resolve)),
  );
  const left = createProvisioningRuntime();
  const task = registrationTask(device, refreshHome)(left);
  await vi.advanceTimersByTimeAsync(1000);
  left.dispose();
  answer({ ok: false, status: null, problem: 'CANCEL_ERROR', cancelled: true, data: null });
  await task;
  expect(refreshHome).toHaveBeenCalledTimes(2);
  expect(left.getState().phase).toBe('registering');
});
