/*
 * Runs the panel policy against a fake account and mocked platform modules, and pins down what the
 * wall shows, what is stored and when the administrator is locked out. A test opens the panel
 * through `openPanel` or `openUnlocked`, changes what the account, network or storage does, moves
 * the fake clock and compares the short tuple from `panel`. The runtime, the session and the live
 * home are shared modules, so the hooks stop the policy, sign out and empty the storage between
 * tests. Stopping and opening again within one test stands for a restart, since stored entries
 * survive it.
 */
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { familyApi } from '../../core/api/endpoints/familyApi';
import { liveHome } from '../../core/family/liveHome';
import { type Notice, registerNoticePresenter } from '../../core/notices';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { defaultPolicy } from '../../core/panel/policy';
import { sessionStore } from '../../core/session/sessionStore';
import { change as changeApp } from '../../platform/__mocks__/appState';
import { entries, writeEntry } from '../../platform/__mocks__/dataStore';
import { report as reportNetwork } from '../../platform/__mocks__/network';
import { secrets, writeSecret } from '../../platform/__mocks__/secureStore';
import { createPanelIdleController } from '../display/idleController';
import { createPanelPolicy } from './createPanelPolicy';
import { createFakeAccount } from './fakeAccount';

// Without a factory Vitest takes the module from the neighbouring `__mocks__` folder, so the
// `entries` and `secrets` imported above are the very storage that the policy writes to.
vi.mock('../../platform/appState');
vi.mock('../../platform/buildSettings');
vi.mock('../../platform/dataStore');
vi.mock('../../platform/digest');
vi.mock('../../platform/network');
vi.mock('../../platform/randomId');
vi.mock('../../platform/reload');
vi.mock('../../platform/secureStore');

const PRESET = '246810';
const PRIVATE = '135791';
const POLICY = 'panel.ORIVAN.policy';

let account = createFakeAccount();
let stop = () => {};

/**
 * Even with 0 it runs due timers and lets promises settle, which is how a test waits for requests
 * that are answered at once.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
const stored = () => JSON.parse(entries.get(POLICY) ?? 'null');
/**
 * The stored home is a string and the home on display has a numeric pk, hence '1' beside 1. They
 * can differ: a withdrawn home may stay in the config while nothing is shown.
 */
const panel = () => {
  const { status, config, adminUnlocked } = panelRuntime.getSnapshot();
  return [status, config?.homeID, liveHome.getSnapshot().family?.pk, adminUnlocked];
};

/**
 * The policy is started before the sign-in, so the sign-in itself sets off the first check, and
 * `pass` lets that check finish before the test goes on.
 */
async function openPanel() {
  const idle = createPanelIdleController();
  idle.configure({ enabled: true, active: true, owner: 'me', timeoutMs: 300_000 });
  const policy = createPanelPolicy();
  stop = policy.start(idle);
  await sessionStore.signIn('token', sessionStore.getSnapshot().generation);
  await pass();
  return { ...policy, ...policy.operations, idle };
}

async function openUnlocked() {
  const opened = await openPanel();
  expect(await opened.verifyPIN(PRESET)).toMatchObject({ ok: true });
  return opened;
}

beforeEach(() => {
  vi.useFakeTimers();
  account = createFakeAccount();
  vi.stubGlobal('fetch', account.serve);
  panelRuntime.publish({ enabled: true });
});
afterEach(async () => {
  // Stopped before the sign-out, so the policy under test no longer reacts to it. The storage is
  // emptied afterwards, which also removes whatever the sign-out wrote.
  stop();
  await sessionStore.signOut();
  entries.clear();
  secrets.clear();
  reportNetwork({ isConnected: true });
  changeApp('active');
  vi.useRealTimers();
});

describe('a panel that starts', () => {
  it('shows the first home of the account, with the PIN of its build', async () => {
    const { getSnapshot } = await openPanel();
    expect(panel()).toEqual(['ready', '1', 1, false]);
    expect(getSnapshot()).toMatchObject({ presetPIN: true, availableSceneIDs: ['1000'] });
    // Nothing was stored before, so the panel itself has chosen the home and written it down
    // together with its name. That name is needed later, when the account no longer lists the
    // home.
    expect(stored()).toEqual({ ...defaultPolicy('1'), homeName: 'Home 1' });
  });

  it('keeps the limits that an earlier version stored', async () => {
    const first = {
      version: 1,
      homeID: '2',
      roomMode: 'selected',
      roomIDs: ['7'],
      sceneIDs: ['8'],
    };
    // The old form has one set of limits beside its homeID. They must come back under homeRules
    // for home 2, which also becomes the one allowed home; sceneIDs without a mode count as
    // 'selected', and voiceEnabled moves to features.voice.
    entries.set(POLICY, JSON.stringify({ ...first, voiceEnabled: false }));
    await openPanel();
    expect(panel()).toEqual(['ready', '2', 2, false]);
    expect(stored()).toMatchObject({
      version: 2,
      homeIDs: ['2'],
      homeRules: { 2: { roomIDs: ['7'], sceneMode: 'selected', sceneIDs: ['8'] } },
      features: { voice: false },
    });
  });

  it('tries by itself while the home cannot be read, at growing distances', async () => {
    account.status = null;
    await openPanel();
    expect(panel()).toEqual(['error', null, undefined, false]);
    // The distance doubles from 3 seconds and stops at 30. One millisecond before the time nothing
    // may have been asked, and at the time exactly one request more, because a try ends with its
    // first failure.
    for (const seconds of [3, 6, 12, 24, 30, 30]) {
      const { length } = account.asked;
      await pass(seconds * 1000 - 1);
      expect(account.asked).toHaveLength(length);
      await pass(1);
      expect(account.asked).toHaveLength(length + 1);
    }
    account.status = 200;
    await pass(30_000);
    expect(panel()).toEqual(['ready', '1', 1, false]);
  });

  it('reads the home of a member as rarely as that of an administrator', async () => {
    account.isAdmin = false;
    const { getSnapshot, reload } = await openPanel();
    await reload();
    expect(getSnapshot()).toMatchObject({ status: 'ready', scenePermission: true });
    // Fourteen minutes stay below the regular reading after 15, so the two reads are the start and
    // the reload.
    await pass(14 * 60_000);
    expect(account.asked.filter((path) => path === 'family/deep/1')).toHaveLength(2);
  });

  it('neither clears a PIN that is typed nor throws the administrator out while it tries', async () => {
    account.status = 500;
    const { verifyPIN } = await openPanel();
    const { adminGeneration } = panelRuntime.getSnapshot();
    await pass(60_000);
    expect(panelRuntime.getSnapshot()).toMatchObject({ adminGeneration });
    await verifyPIN(PRESET);
    account.status = 200;
    await pass(100_000);
    // The account answers again, yet after 100 seconds the home is still not read, because the
    // tries wait while the administrator is unlocked. The automatic lock comes at 120 seconds, and
    // by 160 the home is back.
    expect(panel()).toEqual(['error', null, undefined, true]);
    await pass(60_000);
    expect(panel()).toEqual(['ready', '1', 1, false]);
  });

  it('names rules that cannot be read, and takes others in their place', async () => {
    // Cut off in the middle, so it cannot be parsed. The PIN must open the settings all the same,
    // or nobody could save new rules.
    entries.set(POLICY, '{"version":2');
    const { getSnapshot, save } = await openUnlocked();
    expect(getSnapshot()).toMatchObject({ status: 'error', rulesUnreadable: true });
    await save(defaultPolicy());
    expect(panel()).toEqual(['ready', '1', 1, true]);
    expect(getSnapshot().rulesUnreadable).toBe(false);
  });

  it('never falls back to the PIN of its build once there was a private one', async () => {
    const { changePIN } = await openUnlocked();
    await changePIN(PRIVATE, PRIVATE);
    stop();
    // The private PIN alone is lost, while the other entries stay. The panel has to report an
    // error and may not write a new secret in its place.
    secrets.delete('panel.ORIVAN.pin');
    await openPanel();
    expect(panel()[0]).toBe('error');
    expect(secrets.has('panel.ORIVAN.pin')).toBe(false);
  });
});

describe('a home on the wall', () => {
  it('gives way to the next one when it is withdrawn, and to the reason when there is none', async () => {
    const { reload } = await openUnlocked();
    account.homes = [2];
    await reload();
    expect(panel()).toEqual(['ready', '2', 2, false]);
    account.homes = [];
    await reload();
    // The config keeps home 2 although no home is shown. That is why, once homes 1 and 2 are both
    // back, the panel returns to 2 and not to the first in the list.
    expect(panel()).toEqual(['unavailable', '2', undefined, false]);
    account.homes = [1, 2];
    // The first retry comes after three seconds.
    await pass(3000);
    expect(panel()).toEqual(['ready', '2', 2, false]);
  });

  it.each([
    ['the next one', [2]],
    ['none', []],
  ])(
    'is missed by its name when it was lost while the panel was off: %s is left',
    async (_, left) => {
      await openPanel();
      stop();
      account.homes = left;
      const told = vi.fn();
      registerNoticePresenter(told);
      await openPanel();
      // Long enough for several repeated checks where no home is left; they must not add a second
      // notice.
      await pass(60_000);
      expect(told).toHaveBeenCalledOnce();
      expect(told).toHaveBeenCalledWith(
        expect.objectContaining({ description: expect.stringContaining('Home 1') }),
      );
    },
  );

  it.each([[[2]], [[]]])('is missed until somebody has read it; left are %j', async (left) => {
    await openPanel();
    account.homes = left;
    const notices: Notice[] = [];
    registerNoticePresenter((notice) => notices.push(notice));
    // The first start tells of the loss, and the second tells again because nobody had read it.
    // Then the second notice is read, so the third start adds none and the count stays at 2.
    for (const told of [1, 2, 2]) {
      stop();
      await openPanel();
      expect(notices).toHaveLength(told);
      if (told === 2) notices[1]?.onRead?.();
      // Gives the mark that it was read time to reach the storage before the panel is stopped.
      await pass();
    }
  });

  it('is missed by nobody who signs in later', async () => {
    await openPanel();
    const told = vi.fn();
    registerNoticePresenter(told);
    // The panel is still running here, so it can note that this account leaves. Otherwise the next
    // one, which has home 2 alone, would be told that it lost home 1.
    await sessionStore.signOut();
    await pass();
    account.homes = [2];
    await sessionStore.signIn('another', sessionStore.getSnapshot().generation);
    await pass();
    expect([panel(), told.mock.calls]).toEqual([['ready', '2', 2, false], []]);
  });

  it('is missed by its own name after the rules were moved to it', async () => {
    const { save, reload } = await openUnlocked();
    // The config still carries the name of home 1 when its homeID becomes '2'. A notice with the
    // old name would show that the name had not followed the home.
    await save({ ...panelRuntime.getSnapshot().config!, homeID: '2' });
    account.homes = [1];
    const told = vi.fn();
    registerNoticePresenter(told);
    await reload();
    expect(told.mock.lastCall).toMatchObject([{ description: expect.stringContaining('Home 2') }]);
  });

  it('is shown, and the PIN opens its settings, while the storage takes nothing', async () => {
    await openPanel();
    stop();
    // The home returns under a new name, so what was stored at the first start is out of date and
    // the panel has something to write.
    account.read = (path) => {
      if (path === 'family/list') return [{ pk: 1, name: 'New name' }];
      return path === 'family/deep/1' ? { pk: 1, name: 'New name', zones: [] } : [];
    };
    const full = new Error('No space left on the device');
    for (const write of [writeEntry, writeSecret]) {
      const working = write.getMockImplementation()!;
      write.mockImplementation(async (key, value) => {
        // Keys outside the panel are still written, so signing in works and the failure stays with
        // the panel's own storage.
        if (key.startsWith('panel.')) throw full;
        await working(key, value);
      });
      // Registered for the end of the test, so the writes work again for the following tests even
      // if an expectation fails.
      onTestFinished(() => void write.mockImplementation(working));
    }
    const { verifyPIN, lock, changePIN } = await openPanel();
    expect(panel()).toEqual(['ready', '1', 1, false]);
    expect(await verifyPIN(PRESET)).toMatchObject({ ok: true });
    await expect(changePIN(PRIVATE, PRIVATE)).rejects.toThrow(full.message);
    lock();
    // Four wrong PINs cost nothing, and the fifth starts a wait of 60 seconds in which the right
    // PIN is refused too. The count has to hold although it cannot be stored.
    for (let count = 1; count < 5; count += 1) {
      expect(await verifyPIN('000000')).toEqual({ ok: false, cooldownUntil: 0 });
    }
    expect(await verifyPIN('000000')).toEqual({ ok: false, cooldownUntil: Date.now() + 60_000 });
    expect(await verifyPIN(PRESET)).toMatchObject({ ok: false });
  });

  it('stays through a check that learns nothing, which is repeated', async () => {
    const { reload } = await openUnlocked();
    account.status = 502;
    await reload();
    expect(panel()).toEqual(['ready', '1', 1, true]);
    expect(liveHome.getSnapshot().isConfirmed).toBe(true);
    account.status = 200;
    account.homes = [2];
    // Locked by hand because retries wait for an unlocked administrator; three seconds later the
    // repeated check finds that home 1 is gone.
    panelRuntime.lock();
    await pass(3000);
    expect(panel()).toEqual(['ready', '2', 2, false]);
  });

  it('asks again when only its scenes could not be read', async () => {
    account.onAsk = ({ path, answer }) => path.startsWith('v1/scene') && answer(502);
    const { getSnapshot } = await openPanel();
    expect(getSnapshot()).toMatchObject({ status: 'ready', availableSceneIDs: [] });
    account.onAsk = () => {};
    await pass(3000);
    expect(getSnapshot()).toMatchObject({ status: 'ready', availableSceneIDs: ['1000'] });
    const { length } = account.asked;
    // Ten minutes stay below the regular reading, so a further request would mean that the retry
    // had not ended with its success.
    await pass(600_000);
    expect(account.asked).toHaveLength(length);
  });

  it('is usable again after three seconds, however slow the check is', async () => {
    const { reload, getSnapshot } = await openPanel();
    // The requests stay unanswered to the end of the test, so it is the limit of three seconds,
    // and not an answer, that makes the home usable.
    account.isSlow = true;
    void reload();
    await pass(2999);
    expect(getSnapshot()).toMatchObject({ status: 'ready', validating: true });
    expect(liveHome.getSnapshot().isConfirmed).toBe(false);
    await pass(1);
    expect(getSnapshot()).toMatchObject({ status: 'ready', validating: false });
    expect(liveHome.getSnapshot().isConfirmed).toBe(true);
  });

  it('is shown as it was read last, also when somebody else read it in between', async () => {
    const { reload } = await openPanel();
    const answer = async () => {
      account.questions.forEach((question) => question.answer());
      await pass();
    };
    account.isSlow = true;
    void reload();
    await pass();
    await answer();
    // Taken before the other reading is asked for and handed over with its reply. The panel's own
    // answer arrives after that and must still replace it, which the name 'New' shows.
    const askedAt = liveHome.moment();
    const reading = familyApi.getFamilyDeep(1);
    await answer();
    const reply = await reading;
    if (reply.ok) liveHome.takeHome(reply.data, askedAt);
    account.read = (path) => (path === 'family/deep/1' ? { pk: 1, name: 'New', zones: [] } : []);
    await answer();
    expect(liveHome.getSnapshot().family?.name).toBe('New');
  });

  it('is checked once when the network is back, and not for its first report', async () => {
    await openPanel();
    const lists = () => account.asked.filter((path) => path === 'family/list').length;
    expect(lists()).toBe(1);
    reportNetwork({ isConnected: true });
    reportNetwork({ isConnected: false });
    // Eight hours without a network bring no check. The return is reported twice, and the second
    // report changes nothing, so one list more is expected.
    await pass(8 * 3_600_000);
    expect(panel()).toEqual(['ready', '1', 1, false]);
    expect(lists()).toBe(1);
    reportNetwork({ isConnected: true });
    reportNetwork({ isConnected: true });
    await pass();
    expect(lists()).toBe(2);
  });

  it('is read again on waking, every 15 minutes while awake, and quietly', async () => {
    const { idle, getSnapshot } = await openPanel();
    const awake = idle.acquireBlock();
    const reads = () => account.asked.filter((path) => path === 'family/deep/1').length;
    // A Set compares objects by identity, so a size of 1 after the reading proves that no new
    // snapshot was handed out and nothing had to be drawn again.
    const states = new Set([getSnapshot()]);
    panelRuntime.subscribe(() => states.add(getSnapshot()));
    await pass(15 * 60_000);
    expect([reads(), states.size]).toEqual([2, 1]);
    // Releases the block, so the panel falls asleep and reads nothing for eight hours. The next
    // touch wakes it, and the home withdrawn meanwhile is replaced without `validating` being set.
    awake();
    await pass(8 * 3_600_000);
    expect(reads()).toBe(2);
    account.homes = [2];
    idle.interact();
    expect(panelRuntime.getSnapshot().validating).toBe(false);
    await pass();
    expect(panel()).toEqual(['ready', '2', 2, false]);
  });

  it('changes on demand, but not without a network', async () => {
    const { switchHome } = await openPanel();
    await switchHome(2);
    expect(panel()).toEqual(['ready', '2', 2, false]);
    expect(stored().homeID).toBe('2');
    await expect(switchHome(3)).rejects.toThrow('PANEL_POLICY_DENIED');
    reportNetwork({ isConnected: false });
    await expect(switchHome(1)).rejects.toMatchObject({ reason: 'home-switch-owner' });
    expect(panel()).toEqual(['ready', '2', 2, false]);
  });
});

it.each([403, 404, 500, 0])('keeps its home when another one answers %s', async (status) => {
  // Status 0 is given to every request, the other statuses to the reading of home 2 alone.
  // `statuses` collects what is published on the way, so even a short change away from 'ready'
  // would be noticed.
  const { switchHome } = await openPanel();
  account.onAsk = ({ path, answer }) => (!status || path === 'family/deep/2') && answer(status);
  const statuses = new Set<string>();
  panelRuntime.subscribe((state) => statuses.add(state.status));
  await switchHome(2);
  expect([...statuses]).toEqual(['ready']);
  expect(panel()).toEqual(['ready', '1', 1, false]);
  expect(stored().homeID).toBe('1');
});

describe('the administrator', () => {
  it.each<[string, (idle: ReturnType<typeof createPanelIdleController>) => unknown]>([
    ['leaves the panel', () => changeApp('background')],
    [
      'lets it fall asleep',
      (idle) => idle.configure({ enabled: true, active: true, owner: 'me', timeoutMs: 1 }),
    ],
    ['signs out', () => sessionStore.signOut()],
    ['does nothing', () => pass(120_000)],
    ['is locked out by somebody else', () => panelRuntime.lock()],
  ])('is locked out when he %s', async (_name, leave) => {
    const { idle, protectedSubmit } = await openUnlocked();
    await leave(idle);
    await pass(1);
    expect(panelRuntime.getSnapshot().adminUnlocked).toBe(false);
    await expect(protectedSubmit(() => 1)).rejects.toThrow('PANEL_POLICY_DENIED');
  });

  it('changes the PIN with one lock, by which the form knows it', async () => {
    const { changePIN, getSnapshot, verifyPIN } = await openUnlocked();
    const { adminGeneration } = getSnapshot();
    expect(await changePIN(PRIVATE, PRIVATE)).toBe(true);
    expect(getSnapshot()).toMatchObject({
      adminGeneration: adminGeneration + 1,
      adminUnlocked: false,
      presetPIN: false,
    });
    expect(await verifyPIN(PRESET)).toMatchObject({ ok: false });
  });

  it('saves a policy, after which only a home that it allows is shown', async () => {
    const { save } = await openUnlocked();
    const { policyGeneration } = panelRuntime.getSnapshot();
    // The policy names home 1 but allows home 2 alone, so the panel moves to 2. This correction
    // belongs to the same save, hence one new generation and an administrator who stays unlocked.
    await save({ ...defaultPolicy('1'), homeMode: 'selected', homeIDs: ['2'] });
    expect(panel()).toEqual(['ready', '2', 2, true]);
    expect(panelRuntime.getSnapshot().policyGeneration).toBe(policyGeneration + 1);
    // Selected homes with an empty list allow none, not all: the panel becomes unavailable and the
    // stored homeID is cleared.
    await save({ ...defaultPolicy('2'), homeMode: 'selected' });
    expect(panel()).toEqual(['unavailable', null, undefined, true]);
    expect(stored()).toMatchObject({ homeID: null, homeIDs: [] });
  });

  it('keeps the old policy and the right to try again when a save fails', async () => {
    const { save } = await openUnlocked();
    const before = stored();
    account.status = 500;
    await expect(save(defaultPolicy('2'))).rejects.toThrow('PANEL_UNREACHABLE');
    expect(panel()).toEqual(['ready', '1', 1, true]);
    expect(stored()).toEqual(before);
  });

  it('does not leave the panel checking for ever when a save fails that overtook the check', async () => {
    const { reload, save } = await openUnlocked();
    account.isSlow = true;
    void reload();
    await pass();
    // The save's claim ends that of the waiting check, which may then no longer finish its own
    // work. The expectation is attached before the failure comes, so the rejection does not count
    // as unhandled.
    const failure = expect(save(defaultPolicy('2'))).rejects.toThrow('PANEL_UNREACHABLE');
    await pass();
    account.isSlow = false;
    account.questions.forEach(({ answer }) => answer(500));
    await failure;
    await pass();
    // The save that overtook the check must also end the checking when it fails, or `validating`
    // would stay true.
    expect(panelRuntime.getSnapshot()).toMatchObject({ status: 'ready', validating: false });
  });
});
