/*
 * Runs the firmware policy on a real live home and a real record of started updates, while the
 * requests, the sending and the clock are replaced. `setUp` wires these together much as the feed
 * does, and `startRequired` goes on to a device whose update has been sent. Reports enter through
 * the live home or `progress`, and the tests then look at the snapshots and at the calls made.
 * Time stands still unless a test advances it; advancing by 0 ms lets promises that are already
 * settled run their course.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { ApiResponse } from '../../../core/api/response';
import { createLiveHome } from '../../../core/family/liveHome';
import type { OutgoingMessage, Registration, ResourceId } from '../../../core/model/types';
import type { UserWebSocketSendResult } from '../../../core/socket/sending';
import { createFirmwarePolicy } from './createFirmwarePolicy';
import { FIRMWARE_POLICY_OFF, type FirmwareHome } from './firmwareScope';
import { createStartedUpdates } from './startedUpdates';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Without `needs_firmware_update` in `fields`, the home says nothing about the firmware and the
 * policy has to ask.
 */
const device = (pk: ResourceId, fields: Partial<Registration['device']> = {}): Registration => ({
  pk,
  name: `Device ${pk}`,
  device: { pk: `d${pk}`, device_id: `id${pk}`, channels: [], is_online: true, ...fields },
});
const needs = (pk: ResourceId, needs_firmware_update: boolean) =>
  device(pk, { needs_firmware_update });

const release = (version: string, pk = 1) => ({ pk, version });
/**
 * The update leads from release 1 to release 2; in `updated` both sides are release 2, so nothing
 * is left to install.
 */
const outdated = { current: release('1.4', 1), latest: release('1.5', 2) };
const updated = { current: release('1.5', 2), latest: release('1.5', 2) };

const ok = (data: unknown): ApiResponse => ({ ok: true, status: 200, data });
const refused = (status: number): ApiResponse => ({
  ok: false,
  status,
  problem: 'CLIENT_ERROR',
  data: null,
});

/**
 * A test that passes the same `stored` map to two calls plays a restart of the app: the policy is
 * new, the record of started updates is kept. Left out, each call gets a map of its own.
 */
function setUp(registrations = [needs(1, false), needs(2, false)], stored = new Map()) {
  const policy = createFirmwarePolicy(
    createStartedUpdates({
      get: async (key) => stored.get(key) ?? null,
      set: async (key, value) => void stored.set(key, value),
    }),
  );
  const live = createLiveHome();
  const right = { level: 1, admin: true };
  /** The home is read anew. */
  const load = () => {
    // A reload keeps what the live home holds by now, including reports made through `tell`; only
    // the first load finds nothing there and takes the argument.
    const listed = live.getSnapshot().family?.zones[0]?.registrations ?? registrations;
    const room = { pk: 5, name: 'Room', permission: { level: right.level }, registrations: listed };
    const family = { pk: 1, name: 'Home', permission: { edit: right.admin }, zones: [room] };
    live.takeHome(family, live.moment());
    live.show({ isShown: true, isConfirmed: true });
  };
  load();
  registrations.forEach(({ pk }) => live.follow(pk, () => policy.follow(pk)));
  /** The service answers about a device. */
  const answer = (record: Registration): ApiResponse => {
    // The reply has to reach the live home, since its followers tell the policy. Returning the
    // record alone would leave `known` as it was.
    live.takeReply(record, live.moment());
    return ok(record);
  };
  const home = {
    enabled: true as const,
    owner: '1:1',
    active: true,
    home: live,
    requestDetail: vi.fn<FirmwareHome['requestDetail']>(async (pk) => answer(needs(pk, false))),
    requestMetadata: vi.fn<FirmwareHome['requestMetadata']>(async () => ok(outdated)),
    send: vi.fn<(message: OutgoingMessage) => Promise<UserWebSocketSendResult>>(async () => ({
      type: 'WS',
      ok: true,
    })),
    refreshHome: vi.fn(),
    onAmbiguous: vi.fn(),
  };
  let configured: FirmwareHome = home;
  const configure = (next: Partial<FirmwareHome> = {}, rights: Partial<typeof right> = {}) => {
    // The rights change before the home is loaded, and the home before the policy is configured,
    // so that `configure` already finds the new permissions. Fields in `next` stay in force for
    // later calls.
    Object.assign(right, rights);
    load();
    configured = { ...configured, ...next };
    policy.configure(configured);
  };
  policy.configure(configured);
  // The home was loaded before the policy served it, so each device is announced once more by
  // hand.
  registrations.forEach(({ pk }) => policy.follow(pk));
  const status = (pk: ResourceId = 1) => policy.getSnapshot(pk).update.status;
  return {
    policy,
    home,
    live,
    answer,
    configure,
    status,
    update: () => policy.getSnapshot(1).update,
    /** A device says whether it needs an update. */
    tell: (pk: ResourceId, needs_firmware_update: boolean) =>
      live.takeReport({ pk, device: { needs_firmware_update } }),
  };
}

/** A device that must be updated, with its releases read and the update started. */
async function startRequired(result?: UserWebSocketSendResult) {
  const test = setUp();
  // Has to be set before `startUpdate`, which sends the command.
  if (result) test.home.send.mockResolvedValue(result);
  test.tell(1, true);
  await test.policy.metadata(1);
  await test.policy.startUpdate(1);
  return test;
}

const write = { command: 'update_state', pk: 1, data: { value: 1 } };

describe('a device that needs an update', () => {
  it('takes no writes, but can be asked, stopped and updated', () => {
    const { policy, tell } = setUp();
    const heard = vi.fn();
    policy.subscribe(1, heard);
    // Fails the test as soon as a change of device 1 is also told to the listeners of device 2.
    policy.subscribe(2, () => expect.unreachable());
    tell(1, true);
    // The same report again changes neither `known` nor an error, so the listener is still called
    // only once.
    tell(1, true);
    expect(heard).toHaveBeenCalledTimes(1);
    // Text and number name the same device: the key '1' finds the snapshot of 1.
    expect(policy.isBlocked('1')).toBe(true);
    expect(policy.check(write)).toMatchObject({ type: 'FirmwareUpdateRequired' });
    expect(policy.check({ ...write, command: 'settings_update' })).not.toBeNull();
    // Stopping something does not count as a write, so it passes although the same command with a
    // value is refused.
    expect(policy.check({ ...write, data: { action: 'cancel' } })).toBeNull();
    expect(policy.check({ command: 'get_state', pk: 1 })).toBeNull();
    expect(policy.check({ command: 'firmware_update', pk: 1 })).toBeNull();
    expect(policy.check({ ...write, pk: 2 })).toBeNull();
  });
});

describe('a refusal by the service', () => {
  it('blocks the one device that was written to, until it says otherwise', async () => {
    const { policy, home, live, tell } = setUp();
    // Taken before the refusal, so that a reply can later be dated earlier than the report the
    // refusal causes.
    const askedBefore = live.moment();
    home.requestDetail.mockResolvedValue(refused(500));
    policy.track(write, new AbortController().signal);
    // Asking for the state is no write and is not tracked, which leaves device 1 as the only
    // suspect.
    policy.track({ ...write, command: 'get_state', pk: 2 }, new AbortController().signal);
    expect(policy.handleError({ code: 'SOMETHING_ELSE' })).toBe(false);
    expect(policy.handleError({ code: 'FIRMWARE_UPDATE_REQUIRED' })).toBe(true);
    await vi.advanceTimersByTimeAsync(0);
    // The block comes from the refusal itself, the error from the failed reading that follows it;
    // the failure does not lift the block.
    expect(policy.getSnapshot(1)).toMatchObject({ required: true, error: 'unavailable' });
    // This reply says that no update is needed, but it was asked for before the refusal and must
    // not override it.
    live.takeReply({ ...needs(1, false), zone: { pk: 5 } }, askedBefore);
    expect(policy.isBlocked(1)).toBe(true);
    tell(1, false);
    expect(policy.isBlocked(1)).toBe(false);
  });

  it('says so when it is not clear which one, and asks them all', async () => {
    const { policy, home } = setUp();
    const ended = new AbortController();
    policy.track(write, ended.signal);
    // Two writes are now open and the error names no device, so either could be meant.
    policy.track({ ...write, pk: 2 });
    policy.handleError({ code: 'FIRMWARE_UPDATE_REQUIRED' });
    await vi.advanceTimersByTimeAsync(0);
    expect(home.onAmbiguous).toHaveBeenCalledTimes(1);
    expect(home.requestDetail).toHaveBeenCalledTimes(2);
    // One attempt ends by its signal, the other by the interruption. The next refusal finds no
    // suspect at all, and only then is the whole home read again.
    ended.abort();
    policy.interrupt();
    policy.handleError({ code: 'FIRMWARE_UPDATE_REQUIRED' });
    expect(home.refreshHome).toHaveBeenCalledTimes(1);
    expect(policy.isBlocked(1) || policy.isBlocked(2)).toBe(false);
  });
});

describe('an update', () => {
  it('runs from the request to the installed release', async () => {
    const { policy, home, status, update } = await startRequired();
    expect(home.send).toHaveBeenCalledWith({ command: 'firmware_update', pk: 1 });
    expect(status()).toBe('waiting');
    policy.progress({ pk: 1, state: '10%' });
    expect(update()).toMatchObject({ status: 'progress', report: '10%' });
    home.requestMetadata.mockResolvedValue(ok(updated));
    // The device's own word is not enough: the status stays `uncertain` until the releases read
    // afterwards show the latest one installed.
    policy.progress({ pk: 1, state: 'FINISH' });
    expect(status()).toBe('uncertain');
    await vi.advanceTimersByTimeAsync(0);
    expect(status()).toBe('confirmed');
    expect(policy.isBlocked(1)).toBe(false);
  });

  it('lives through a reload of the home and hears its reports meanwhile', async () => {
    const { policy, live, configure, status, update } = await startRequired();
    policy.progress({ pk: 1, state: '10%' });
    // While the home is unconfirmed, the running update still takes reports, but a new one for
    // device 2 is not started.
    live.show({ isShown: true, isConfirmed: false });
    policy.progress({ pk: 1, state: '60%' });
    expect(update()).toMatchObject({ status: 'progress', report: '60%' });
    await expect(policy.startUpdate(2)).resolves.toMatchObject({ cancelled: true });
    live.show({ isShown: true, isConfirmed: true });
    expect(status()).toBe('progress');
    // At this level the person may no longer use the device. The update is invalidated, and the
    // report of 70% that follows is ignored.
    configure({}, { level: 3 });
    expect(update()).toMatchObject({ status: 'uncertain', invalidated: true });
    policy.progress({ pk: 1, state: '70%' });
    expect(status()).toBe('uncertain');
  });

  it('is uncertain after 15 s without a first report, and 180 s after it', async () => {
    const { policy, home, answer, status } = await startRequired();
    // The device goes on saying that it needs the update, so the check made at the deadline cannot
    // settle the matter.
    home.requestDetail.mockImplementation(async (pk) => answer(needs(pk, true)));
    await vi.advanceTimersByTimeAsync(14_999);
    expect(status()).toBe('waiting');
    await vi.advanceTimersByTimeAsync(1);
    expect(status()).toBe('uncertain');
    expect(home.requestDetail).toHaveBeenCalledTimes(1);

    policy.progress({ pk: 1, state: '10%' });
    // The 180 s count from the first report: 179 s, then a report of 90%, then 1 s more reach the
    // limit. The later report does not extend it.
    await vi.advanceTimersByTimeAsync(179_000);
    policy.progress({ pk: 1, state: '90%' });
    expect(status()).toBe('progress');
    await vi.advanceTimersByTimeAsync(1000);
    expect(status()).toBe('uncertain');
    // Once the time is up, a late report does not bring the update back to `progress`, and it
    // cannot be started again either.
    policy.progress({ pk: 1, state: '90%' });
    expect(status()).toBe('uncertain');
    await expect(policy.startUpdate(1)).resolves.toMatchObject({ cancelled: true });
  });

  // Without a connection the command surely never left, so the update failed. A sending that broke
  // off may still have reached the device, so its outcome stays open.
  it.each<[UserWebSocketSendResult, string]>([
    [{ type: 'Unavailable', ok: false, reason: 'not-connected' }, 'failed'],
    [{ type: 'Unavailable', ok: false, reason: 'send-failed', uncertain: true }, 'uncertain'],
  ])('that could not be sent as wished (%o) is %s', async (result, expected) => {
    const { status } = await startRequired(result);
    expect(status()).toBe(expected);
  });

  it('is not offered again after a restart of the app, for as long as it may take', async () => {
    const stored = new Map<string, unknown>();
    const before = setUp([needs(1, true)], stored);
    await before.policy.startUpdate(1);
    before.policy.setActive(false);
    await vi.advanceTimersByTimeAsync(60_000);

    // 60 s have passed since the start. The new policy recalls the update from the store and shows
    // it as running for the 120 s that remain of 180 s.
    const after = setUp([needs(1, true)], stored);
    after.home.requestDetail.mockImplementation(async (pk) => after.answer(needs(pk, true)));
    await vi.advanceTimersByTimeAsync(0);
    expect(after.status()).toBe('progress');
    await expect(after.policy.startUpdate(1)).resolves.toMatchObject({ cancelled: true });
    await vi.advanceTimersByTimeAsync(120_000);
    expect(after.status()).toBe('uncertain');

    // Now the 180 s are over, so a further restart no longer recalls the update and the person may
    // start it again.
    const later = setUp([needs(1, true)], stored);
    await vi.advanceTimersByTimeAsync(0);
    expect(later.status()).toBe('idle');
  });

  // Release 2, the one the update was started for, is installed, though release 3 has come out
  // since. That still counts as success.
  const newer = { current: release('1.5', 2), latest: release('1.6', 3) };
  // Each row gives whether the update was required, whether the person is an admin after the
  // restart, the releases then read and the status expected. Without the right to see releases,
  // all that can be learned is that the requirement is gone, hence `cleared`.
  it.each([
    ['an optional one', false, true, updated, 'confirmed'],
    ['an optional one, with a newer release since', false, true, newer, 'confirmed'],
    ['an optional one that goes on', false, true, outdated, 'progress'],
    ['a required one', true, true, updated, 'confirmed'],
    ['a required one of somebody who sees no releases', true, false, updated, 'cleared'],
  ])('that was under way when the app was closed: %s', async (_, required, admin, now, status) => {
    const stored = new Map<string, unknown>();
    const before = setUp([needs(1, required)], stored);
    await before.policy.metadata(1);
    await before.policy.startUpdate(1);
    before.policy.setActive(false);
    await vi.advanceTimersByTimeAsync(60_000);

    const after = setUp([needs(1, false)], stored);
    // Runs before the recalled update is looked at, since reading the store takes at least one
    // promise. Rights and releases are therefore in place when the check begins.
    after.configure({}, { admin });
    after.home.requestMetadata.mockResolvedValue(ok(now));
    await vi.advanceTimersByTimeAsync(0);
    expect(after.status()).toBe(status);
  });

  it('of another member is over once the latest release is installed', async () => {
    const { policy, home, status } = setUp();
    // This policy sent no command; the report alone makes the update known here.
    policy.progress({ pk: 1, state: '90%' });
    home.requestMetadata.mockResolvedValue(ok(updated));
    policy.interrupt();
    await policy.refreshAll();
    expect(status()).toBe('confirmed');
  });

  it('starts only with a reason', async () => {
    const { policy, home } = setUp();
    // The device needs no update and no releases have been read, so nothing is sent. After
    // `metadata` a newer release is known, and that is reason enough.
    await policy.startUpdate(1);
    expect(home.send).not.toHaveBeenCalled();
    await policy.metadata(1);
    await policy.startUpdate(1);
    expect(home.send).toHaveBeenCalledTimes(1);
  });
});

describe('reading', () => {
  it('asks four devices at a time, also when asked again, and stops when interrupted', async () => {
    const registrations = Array.from({ length: 10 }, (_, pk) => device(pk + 1));
    let open = 0;
    let most = 0;
    const { policy, home, answer, configure } = setUp(registrations);
    home.requestDetail.mockImplementation(async (pk) => {
      // Counts the requests open at once and keeps the highest number seen.
      most = Math.max(most, (open += 1));
      await new Promise((resolve) => setTimeout(resolve, 100));
      open -= 1;
      return answer(needs(pk, false));
    });
    void policy.refreshAll();
    // At 150 ms the first four have answered and the next four are under way. The second call
    // renews the list but finds four workers busy and adds none.
    await vi.advanceTimersByTimeAsync(150);
    const all = policy.refreshAll();
    await vi.advanceTimersByTimeAsync(1000);
    await all;
    expect(most).toBe(4);
    expect(registrations.every(({ pk }) => policy.getSnapshot(pk).known === false)).toBe(true);
    home.requestDetail.mockReturnValue(new Promise(() => {}));
    const before = home.requestDetail.mock.calls.length;
    // A new owner empties what was known, so the ten devices are open to be asked again.
    configure({ owner: '1:2' });
    void policy.refreshAll();
    await vi.advanceTimersByTimeAsync(0);
    policy.interrupt();
    await vi.advanceTimersByTimeAsync(1000);
    // Only the four requests already sent are counted: the interruption emptied the list before
    // the freed workers could take another device.
    expect(home.requestDetail.mock.calls.length).toBe(before + 4);
    expect(policy.getSnapshot(1).checking).toBe(false);
  });

  it('asks only about devices of which the home does not tell', async () => {
    const { policy, home } = setUp([needs(1, false), needs(2, true), device(3)]);
    await policy.refreshAll();
    // A clear yes or no in the home's list, as for devices 1 and 2, makes a request needless.
    expect(home.requestDetail.mock.calls.map(([pk]) => pk)).toEqual([3]);
  });

  it('looks again for devices whose update went on unseen, or that could not be read', async () => {
    const { policy, home, status } = await startRequired();
    policy.progress({ pk: 1, state: '10%' });
    // Leaves device 2 with an error, which makes `refreshAll` ask again although its need is
    // already known.
    home.requestDetail.mockResolvedValueOnce(refused(500));
    await policy.refresh(2);
    policy.interrupt();
    expect(status()).toBe('uncertain');
    home.requestDetail.mockClear();
    home.requestMetadata.mockResolvedValue(ok(updated));
    await policy.refreshAll();
    // Device 1 is asked because its update is uncertain, device 2 because its last reading failed.
    expect(home.requestDetail.mock.calls.map(([pk]) => pk)).toEqual([1, 2]);
    expect(status()).toBe('confirmed');
  });

  it('gives up after ten seconds and keeps what is known', async () => {
    const { policy, home, tell } = setUp();
    tell(1, true);
    home.requestDetail.mockReturnValue(new Promise(() => {}));
    const read = policy.refresh(1);
    expect(policy.getSnapshot(1).checking).toBe(true);
    await vi.advanceTimersByTimeAsync(10_000);
    await expect(read).resolves.toEqual({ ok: false, cancelled: true });
    expect(policy.getSnapshot(1)).toMatchObject({
      checking: false,
      error: 'unavailable',
      required: true,
    });
  });

  it('keeps the last releases after a failure, but not for whom they are not meant', async () => {
    const { policy, home, configure, update } = setUp();
    await policy.metadata(1);
    // `latest` is missing, so the reply is no valid answer in spite of its status 200, and the
    // releases read before stay.
    home.requestMetadata.mockResolvedValue(ok({ current: release('1.2.3') }));
    await expect(policy.metadata(1)).resolves.toEqual({ ok: false, status: 200 });
    expect(update()).toMatchObject({ metadataStatus: 'error', metadata: outdated });
    configure({}, { admin: false });
    expect(update()).toMatchObject({ metadataStatus: 'permission', metadata: null });
    await expect(policy.metadata(1)).resolves.toEqual({ ok: false, status: 403 });
    // The third call never reaches the service: the policy itself answers 403 for somebody who is
    // no admin.
    expect(home.requestMetadata).toHaveBeenCalledTimes(2);
  });
});

it('forgets everything with the home, also what is still on its way', async () => {
  const { policy, home, configure, tell } = setUp();
  tell(1, true);
  // Kept outside the promise, so that the test can answer after the owner has changed.
  let answer = (_: ApiResponse) => {};
  home.requestDetail.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const read = policy.refresh(1);
  await vi.advanceTimersByTimeAsync(0);
  const heard = vi.fn();
  policy.subscribe(2, heard);
  configure({ owner: '1:2' });
  expect(heard).toHaveBeenCalled();
  answer(ok(needs(1, true)));
  // The reading began under the former owner, so its result is `cancelled` and its yes blocks
  // nothing in the new home.
  await expect(read).resolves.toMatchObject({ cancelled: true });
  expect(policy.isBlocked(1)).toBe(false);
  tell(1, true);
  policy.configure(FIRMWARE_POLICY_OFF);
  // Once switched off, the policy holds nothing back, not even a firmware command, and tracks no
  // writes.
  expect(policy.check(write)).toBeNull();
  expect(policy.check({ command: 'firmware_update', pk: 1 })).toBeNull();
  expect(policy.track(write)).toBeNull();
});
