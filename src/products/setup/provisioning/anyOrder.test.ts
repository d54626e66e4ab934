import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ApiResponse } from '../../../core/api/response';
import { createFakeChance } from '../../../core/shapes/fakeChance';
import { runCloudRegistration } from './provisioningFlows';
import { createProvisioningRuntime, type ProvisioningRequest } from './provisioningRuntime';

/** Whatever order things happen in must hold. `SEED=… npm test unit anyOrder` repeats a run. */
const { seed, roll } = createFakeChance();
const RUNS = 300;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A phone whose network comes and goes, and a service that is slow and loses answers. */
function createWorld() {
  const runtime = createProvisioningRuntime();
  const joinsAt = Date.now() + roll(200_000);
  const onlineAt = roll(4) ? joinsAt + roll(60_000) : Infinity;
  const phone = { appIsActive: true, networkIsAvailable: true };
  const world = { isRegistered: false, isAsked: false, faults: 0 };

  /** The service does its part at once; the answer takes its time, or never comes. */
  const answer =
    (serve: () => ApiResponse) =>
    (_: unknown, { signal }: Partial<ProvisioningRequest> = {}) => {
      // One question at a time, and none while the phone cannot hear the answer.
      if (world.isAsked || !phone.appIsActive || !phone.networkIsAvailable) world.faults += 1;
      world.isAsked = true;
      const reply = roll(8) ? serve() : fail(503);
      return new Promise<ApiResponse>((resolve) => {
        const finish = (response: ApiResponse) => {
          world.isAsked = false;
          resolve(response);
        };
        signal?.addEventListener('abort', () => finish(fail(null)));
        if (roll(6)) setTimeout(() => finish(reply), roll(3000));
      });
    };

  const service = {
    createRegistration: answer(() => {
      if (Date.now() < joinsAt) return fail(404);
      world.isRegistered = true;
      return { ok: true, status: 200, data: { pk: 40 } };
    }),
    getRegistration: answer(() => {
      const device = { is_online: Date.now() >= onlineAt };
      return { ok: true, status: 200, data: { pk: 40, device } };
    }),
    deleteRegistration: answer(() => {
      world.isRegistered = false;
      return { ok: true, status: 200, data: {} };
    }),
  };

  return {
    world,
    isOnline: () => Date.now() >= onlineAt,
    done: runCloudRegistration(runtime, { moduleInfo: {}, familyPK: 1, regID: 'one', ...service }),
    change(next: Partial<typeof phone>) {
      Object.assign(phone, next);
      runtime.setAvailability(next);
    },
  };
}

const fail = (status: number | null): ApiResponse => ({
  ok: false,
  status,
  problem: status ? 'SERVER_ERROR' : 'CONNECTION_ERROR',
  data: null,
});

it(`tells the truth about the home, whatever the phone goes through (seed ${seed})`, async () => {
  const ends = new Set<string>();
  for (let run = 0; run < RUNS; run += 1) {
    const { world, isOnline, done, change } = createWorld();
    let end: string | null = null;
    void done.then((result) => {
      end = result.ok ? 'online' : result.cancelled ? 'cancelled' : result.errorCode;
    });
    for (let step = 0; step < 400 && end === null; step += 1) {
      if (roll(5) === 0) change({ networkIsAvailable: roll(3) > 0 });
      if (roll(5) === 0) change({ appIsActive: roll(3) > 0 });
      await vi.advanceTimersByTimeAsync(roll(10_000));
    }
    change({ appIsActive: true, networkIsAvailable: true });
    await vi.advanceTimersByTimeAsync(600_000);
    ends.add(String(end));
    expect(world.faults).toBe(0);
    if (end === 'online') expect([world.isRegistered, isOnline()]).toEqual([true, true]);
    if (end === 'confirmation_timeout') expect(world.isRegistered).toBe(false);
  }
  expect([...ends]).toEqual(
    expect.arrayContaining(['online', 'confirmation_timeout', 'not_on_wifi']),
  );
});
