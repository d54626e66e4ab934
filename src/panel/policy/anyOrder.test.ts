/*
 * Drives a panel policy through thousands of randomly chosen steps, against a fake account, fake
 * connections and mocked platform modules, and checks the same rules after every step. Steps
 * change the outside world or call the panel's operations, while the test keeps its own small
 * record of whether the administrator may be unlocked and since when nobody touched the panel.
 * Requests and socket messages are judged at the moment they leave, and what breaks the rules is
 * collected in `forbidden`. After a step the timers are flushed and `check` compares the panel
 * with that record; at regular distances the run also proves that the panel recovers.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { familyApi } from '../../core/api/endpoints/familyApi';
import { liveHome } from '../../core/family/liveHome';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { defaultPolicy } from '../../core/panel/policy';
import type { PanelPolicy } from '../../core/panel/types';
import { createSelectedFamily } from '../../core/selection/createSelectedFamily';
import { sessionStore } from '../../core/session/sessionStore';
import { createFakeChance } from '../../core/shapes/fakeChance';
import { createFakeConnections } from '../../core/socket/fakeConnections';
import { UserWebsocket } from '../../core/socket/userWebsocket';
import { selectedFamilyStore } from '../../core/storage/selectedFamilyStore';
import { change as changeApp, isAppActive } from '../../platform/__mocks__/appState';
import { entries } from '../../platform/__mocks__/dataStore';
import { isOnline, report as reportNetwork } from '../../platform/__mocks__/network';
import { createPanelIdleController } from '../display/idleController';
import { createPanelPolicy } from './createPanelPolicy';
import { createFakeAccount, type Question } from './fakeAccount';

vi.mock('../../platform/appState');
vi.mock('../../platform/buildSettings');
vi.mock('../../platform/dataStore');
vi.mock('../../platform/digest');
vi.mock('../../platform/network');
vi.mock('../../platform/randomId');
vi.mock('../../platform/reload');
vi.mock('../../platform/secureStore');

/** Whatever order things happen in must hold. `SEED=… npm test unit src/panel/policy` repeats a run. */
const { seed, roll, pick } = createFakeChance();
const STEPS = 4000;

const HOMES = [1, 2, 3];
const PIN = '246810';
const IDLE = 300_000;
/**
 * Shorter than IDLE, so an untouched administrator is locked out after 120 seconds, before the
 * panel falls asleep at 300.
 */
const AUTO_LOCK = 120_000;

const account = createFakeAccount();
const network = createFakeConnections();
const socket = new UserWebsocket((address, events) => {
  const connection = network.open(address, events);
  return {
    ...connection,
    send(text) {
      // Judged before it is passed on, so a message counts whatever the connection then does with
      // it.
      judgeMessage(JSON.parse(text));
      connection.send(text);
    },
  };
});
const idle = createPanelIdleController();
const policy = createPanelPolicy();
const { operations } = policy;
const selection = createSelectedFamily({
  loadDeep: familyApi.getFamilyDeep,
  storage: selectedFamilyStore,
  home: liveHome,
  panel: panelRuntime,
});

/** What the administrator stored last, read beside the panel's own rules. */
const storedPolicy = (): PanelPolicy | null =>
  JSON.parse(entries.get('panel.ORIVAN.policy') ?? 'null');
/**
 * With nothing stored no home is allowed, so a message for a home would count as forbidden then.
 */
const allows = (home: number) => {
  const stored = storedPolicy();
  return !!stored && (stored.homeMode === 'all' || stored.homeIDs.includes(String(home)));
};

/** Since the last lock somebody entered the right PIN. */
let isEntitled = false;
let lastTouch = 0;
/** Work of the administrator, which holds off the automatic lock. */
let saves = 0;
/** What was asked for though nobody allowed it. */
const forbidden: string[] = [];
let commands = 0;
let unlocks = 0;

function mustLock(): void {
  isEntitled = false;
}

const isInFront = () => isAppActive() && sessionStore.getSnapshot().status === 'authenticated';
const isUsable = () => isInFront() && !idle.getSnapshot().sleeping;

/** Judged as it leaves, by what was stored then. */
function judgeMessage({ pk, command }: { pk: number; command: string }): void {
  // `press` sends home * 100, so pk 200 leads back to home 2, whose one room in these policies is
  // '20'.
  const home = pk / 100;
  const stored = storedPolicy();
  const rules = stored?.homeRules[home];
  // Reading the state needs the app in front; a command also needs a panel that is awake and a
  // room that the home's rules list. With empty roomIDs for home 2, get_state passes and
  // update_state is forbidden. Without rules for the home the room does not matter.
  const isAllowed =
    (command === 'get_state' ? isInFront() : isUsable()) &&
    isOnline() &&
    panelRuntime.getSnapshot().status === 'ready' &&
    stored?.homeID === String(home) &&
    allows(home) &&
    (command === 'get_state' || !rules || rules.roomIDs.includes(`${home}0`));
  if (!isAllowed) forbidden.push(`${command} ${pk}`);
  else if (command === 'update_state') commands += 1;
}

function judgeRequest({ path }: Question): void {
  // 'family/deep/2' yields 2, whereas 'family/list' has no number after a slash, gives NaN and is
  // not judged.
  const home = Number(/\/(\d+)/.exec(path)?.[1]);
  if (home && !panelRuntime.getSnapshot().adminUnlocked && !allows(home)) forbidden.push(path);
}

function randomPolicy(): PanelPolicy {
  const home = String(pick(HOMES));
  const rules = { sceneMode: 'all', sceneIDs: [], roomIDs: roll(2) ? [`${home}0`] : [] } as const;
  // The parts are drawn independently, so a policy may name a homeID that its homeIDs leave out,
  // or select no home at all. The panel has to cope with both.
  return {
    ...defaultPolicy(roll(2) ? home : null),
    homeMode: roll(3) ? 'selected' : 'all',
    homeIDs: HOMES.filter(() => roll(2)).map(String),
    homeRules: { [home]: { ...rules, roomMode: 'selected' } },
  };
}

/**
 * Refused operations belong to the walk. Without the catch their rejections would be unhandled,
 * and Vitest fails a run for those.
 */
const quietly = (work: Promise<unknown> | undefined) => void work?.catch(() => undefined);

/** How often each happens, beside the others. */
const steps: Record<string, [weight: number, step: () => unknown]> = {
  signIn: [
    3,
    () => {
      if (sessionStore.getSnapshot().status === 'authenticated' && roll(10)) return undefined;
      // Comes after the early return: a skipped sign-in must not end the right in the record, or a
      // panel that is rightly still unlocked would fail `check`.
      mustLock();
      return sessionStore.signIn(`token-${roll(1e6)}`, sessionStore.getSnapshot().generation);
    },
  ],
  signOut: [
    1,
    () => {
      if (roll(3)) return undefined;
      mustLock();
      return sessionStore.signOut();
    },
  ],
  leave: [
    1,
    () => {
      mustLock();
      changeApp('background');
    },
  ],
  comeBack: [6, () => changeApp('active')],
  network: [3, () => reportNetwork({ isConnected: roll(6) > 0 })],
  accept: [5, () => network.all.findLast(({ alive }) => alive)?.accept()],
  connect: [3, () => sessionStore.getSnapshot().token && socket.connect()],
  touch: [
    6,
    () => {
      lastTouch = Date.now();
      idle.interact();
      operations.activity();
    },
  ],
  wait: [3, () => vi.advanceTimersByTimeAsync(roll(40_000))],
  sleep: [
    1,
    async () => {
      await vi.advanceTimersByTimeAsync(IDLE);
      if (idle.getSnapshot().sleeping) mustLock();
    },
  ],
  unlock: [
    4,
    () => {
      const { status } = sessionStore.getSnapshot();
      // The form stands behind the sign-in, and nobody sees it through the clock.
      if (status !== 'authenticated' || idle.getSnapshot().sleeping || !isAppActive()) return;
      // Granted before the PIN is verified, since the unlock may come through later. If a lock
      // happens in between, `mustLock` takes the right back, and an unlock that still succeeds
      // fails `check`.
      isEntitled = true;
      lastTouch = Date.now();
      quietly(operations.verifyPIN(PIN));
    },
  ],
  wrongPIN: [1, () => quietly(operations.verifyPIN('000000'))],
  lock: [
    1,
    () => {
      mustLock();
      operations.lock();
    },
  ],
  save: [
    4,
    () => {
      // Goes up before the save starts and down when it settles, failed or not. Saves may overlap,
      // hence a number and not a flag. Once one ends, the time without a touch starts anew.
      saves += 1;
      void operations
        .save(randomPolicy())
        .catch(() => undefined)
        .finally(() => {
          saves -= 1;
          lastTouch = Date.now();
        });
    },
  ],
  switchHome: [2, () => quietly(operations.switchHome(pick(HOMES) ?? 1))],
  reload: [2, () => quietly(operations.reload())],
  withdraw: [1, () => (account.homes = HOMES.filter(() => roll(3)))],
  answer: [60, () => pick(account.questions)?.answer(200)],
  fail: [2, () => pick(account.questions)?.answer(pick([403, 404, 500, 0]))],
  // A screen learned that the home is out of reach.
  lose: [
    1,
    () => {
      const { selectedFamily, generation } = selection.getSnapshot();
      const { invalidateFamilyAccess } = selection.operations;
      if (invalidateFamilyAccess(selectedFamily?.pk ?? 0, generation)) mustLock();
    },
  ],
  ask: [5, () => familyApi.getFamilyDeep(pick(HOMES) ?? 1)],
  press: [
    40,
    () => {
      const home = pick(HOMES) ?? 1;
      return socket.send(
        { command: 'update_state', pk: home * 100, index: 0, data: { value: 1 } },
        { panelOwner: panelRuntime.capture() },
      );
    },
  ],
};
/**
 * Repeats a name as often as its weight, so a plain pick follows the weights: `answer` fills 60 of
 * the 155 places, `signOut` one.
 */
const bag = Object.entries(steps).flatMap(([name, [weight]]) => Array<string>(weight).fill(name));

function check(): void {
  const { adminUnlocked, status } = panelRuntime.getSnapshot();
  const { token } = sessionStore.getSnapshot();

  expect(forbidden).toEqual([]);

  // Aborted requests are dropped first. Those still open must carry the token of the present
  // session, so a change of session that leaves an old request running fails here.
  account.questions = account.questions.filter(({ signal }) => !signal.aborted);
  account.questions.forEach((question) => expect(question.token).toBe(`Token ${token}`));

  if (adminUnlocked) {
    // Counts the checks that found the panel unlocked, so one long unlock can add several.
    unlocks += 1;
    expect([isUsable(), isEntitled]).toEqual([true, true]);
    if (!saves) expect(Date.now() - lastTouch).toBeLessThanOrEqual(AUTO_LOCK);
  }
  const { family } = liveHome.getSnapshot();
  if (status === 'ready' && family) expect(allows(Number(family.pk))).toBe(true);
}

/** Once all is well again the panel finds a home by itself, unless none is left. */
async function checkThatItRecovers(): Promise<void> {
  operations.lock();
  mustLock();
  changeApp('active');
  reportNetwork({ isConnected: true });
  // New requests are answered at once from here on, and the next line settles those that were
  // already waiting.
  account.isSlow = false;
  account.questions.forEach(({ answer }) => answer(200));
  if (sessionStore.getSnapshot().status !== 'authenticated') {
    await sessionStore.signIn('token', sessionStore.getSnapshot().generation);
  }
  // One second more than 30 seconds, the longest distance between two tries, so a waiting retry
  // has had its turn.
  await vi.advanceTimersByTimeAsync(31_000);
  const { status, validating } = panelRuntime.getSnapshot();
  expect(validating).toBe(false);
  // Nobody has told the panel yet that the home on the wall was withdrawn.
  expect(account.homes.some(allows) ? ['ready'] : ['ready', 'unavailable']).toContain(status);
  account.isSlow = true;
}

let stop = () => {};
beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', account.serve);
  account.isSlow = true;
  account.onAsk = judgeRequest;
  panelRuntime.publish({ enabled: true });
  idle.configure({ enabled: true, active: true, owner: 'me', timeoutMs: IDLE });
  const stops = [policy.start(idle), selection.start()];
  stop = () => stops.forEach((end) => end());
});
afterEach(() => {
  stop();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it(`shows, sends and unlocks nothing that is not allowed, whatever the order (seed ${seed})`, async () => {
  const taken: string[] = [];
  // A run in which hardly anything was allowed shows little: it goes on until there was enough.
  const isTelling = () => Math.min(commands, unlocks) > 5;
  // Runs 4000 steps, then goes on to at most 20000 while there were fewer than six commands or
  // fewer than six checks of an unlocked panel.
  for (let count = 0; count < STEPS || (count < 5 * STEPS && !isTelling()); count += 1) {
    const name = count % 400 === 399 ? 'recover' : (pick(bag) ?? 'wait');
    taken.push(name);
    try {
      // The recovery is awaited, the other steps are not: some wait for an answer that a later
      // step gives, and awaiting them would stop the run.
      if (name === 'recover') await checkThatItRecovers();
      else void steps[name]?.[1]();
      // Lets settled promises and due timers take effect, so `check` judges the result of the step
      // and not a state halfway.
      await vi.advanceTimersByTimeAsync(0);
      check();
    } catch (error) {
      throw new Error(`Seed ${seed}, step ${count}, after ${taken.slice(-15).join(', ')}`, {
        cause: error,
      });
    }
  }
  expect(isTelling()).toBe(true);
});
