/*
 * Lives through thirty days of a wall panel on fake timers, with the panel's policy, socket and
 * scenes running against an invented household and account. Each day random troubles and changes
 * strike, the wall is compared with the household, visitors press things and now and then the
 * administrator changes the rules. Requests and messages are judged as they leave, and offences
 * gather in `forbidden`, which has to be empty when the day ends. The helpers share their state
 * through variables of the module: `wall` is set first, `hang` renews the rest for a run, and
 * `cutPower` replaces `panel` in the middle of one.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { sceneApi } from '../../core/api/endpoints/sceneApi';
import { api } from '../../core/api/client';
import { familyApi } from '../../core/api/endpoints/familyApi';
import { liveHome } from '../../core/family/liveHome';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { defaultPolicy, scopedFamily } from '../../core/panel/policy';
import type { PanelPolicy } from '../../core/panel/types';
import { createSelectedFamily } from '../../core/selection/createSelectedFamily';
import { sessionStore } from '../../core/session/sessionStore';
import { createFakeChance } from '../../core/shapes/fakeChance';
import type { OutgoingMessage } from '../../core/model/types';
import { UserWebsocket } from '../../core/socket/userWebsocket';
import { selectedFamilyStore } from '../../core/storage/selectedFamilyStore';
import { entries, writeEntry } from '../../platform/__mocks__/dataStore';
import { report as reportNetwork } from '../../platform/__mocks__/network';
import { secrets, writeSecret } from '../../platform/__mocks__/secureStore';
import { runScene } from '../../scenes/list/createSceneRun';
import { sceneRecords } from '../../scenes/sceneRecords';
import { createPanelIdleController } from '../display/idleController';
import { createPanelScenes } from '../scenes/createPanelScenes';
import { createPanelPolicy } from './createPanelPolicy';
import { createFakeAccount, type Question } from './fakeAccount';
import { createFakeHousehold } from './fakeHousehold';
import { readHomeScenes } from './readHomeScenes';

// The socket draws its first pause when it is loaded.
vi.hoisted(() => void vi.spyOn(Math, 'random').mockReturnValue(0.5));
// Without a factory vitest takes the file in the neighbouring `__mocks__` folder where there is
// one, so the `entries`, `secrets` and network reports used below are the same that the panel's
// code meets.
vi.mock('../../platform/appState');
vi.mock('../../platform/buildSettings');
vi.mock('../../platform/dataStore');
vi.mock('../../platform/digest');
vi.mock('../../platform/network');
vi.mock('../../platform/randomId');
vi.mock('../../platform/reload');
vi.mock('../../platform/secureStore');

/**
 * Whatever befalls a home in a month, its panel is right in the morning. `SEED=… npm test unit thirtyDays`
 * repeats a run.
 */
vi.mocked(Math.random).mockRestore();
const { seed, roll, pick } = createFakeChance();
const DAYS = 30;

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const IDLE = 5 * MINUTE;
/**
 * Out of reach of the visitors' guesses: those are 100000 plus a roll of 99999 and stay below
 * 200000, so no visit can unlock the panel by luck.
 */
const PIN = '246810';

const { features } = defaultPolicy();
const WALLS = [
  { name: 'a wall', features, isFull: false },
  {
    name: 'a wall that may show scenes alone',
    features: { ...features, devices: false },
    isFull: false,
  },
  { name: 'a wall whose storage takes nothing', features, isFull: true },
];
let wall = WALLS[0]!;

let household = createFakeHousehold();
let account = createFakeAccount();
let forbidden: string[] = [];
let count = { scenes: 0, outages: 0, visits: 0, powerCuts: 0 };

/** What the administrator stored last, read beside the panel's own rules. */
const storedPolicy = (): PanelPolicy => JSON.parse(entries.get('panel.ORIVAN.policy') ?? 'null');
/**
 * The household says which homes are shared, the stored policy which of those may appear. The
 * policy holds ids as text, so a pk of 7 has to become '7' before it is looked up.
 */
const allowedHomes = () => {
  const { homeMode, homeIDs } = storedPolicy();
  return household.homes.filter(
    ({ pk, isShared }) => isShared && (homeMode === 'all' || homeIDs.includes(String(pk))),
  );
};
/** The home that belongs on the wall, with the rooms and scenes that the administrator allows. */
function allowedHome() {
  // The rules for rooms and scenes come from storage on every wall; only the choice of home may
  // come from the running panel.
  const { homeRules, ...stored } = storedPolicy();
  // What could not be stored holds until the next power cut.
  const { homeID } = wall.isFull ? (panelRuntime.getSnapshot().config ?? stored) : stored;
  const home = household.homes.find(({ pk }) => String(pk) === homeID);
  const rules = homeRules[homeID ?? ''];
  // No list means no limit, while an empty list allows nothing. With ['4'] the record with pk 4
  // passes and the one with pk 5 does not.
  const isAllowed = (ids: readonly string[] | undefined) => (record: { pk: number }) =>
    !ids || ids.includes(String(record.pk));
  // `isEmpty` looks at the lamps of the whole home, not just at those in allowed rooms. A home
  // that is not found counts as empty and has neither rooms nor scenes.
  return {
    name: home?.name,
    isEmpty: !home?.rooms.some(({ lamps }) => lamps.length > 0),
    rooms: home?.rooms.filter(isAllowed(rules?.roomIDs)) ?? [],
    scenes: home?.scenes.filter(isAllowed(rules?.sceneIDs)) ?? [],
  };
}

function judgeRequest({ method, path }: Question): void {
  // The home is the number that ends the path. A path without one gives NaN, which is falsy, so it
  // is judged by its method alone.
  const home = Number(/\d+$/.exec(path)?.[0]);
  const isReading = method === 'GET' || path === 'user/status';
  const { adminUnlocked } = panelRuntime.getSnapshot();
  // Nothing is stored before the first save, and `storedPolicy` then gives null, so the default
  // policy has to judge until there is another. An unlocked administrator may read any home, but
  // that does not excuse a request that is no reading.
  const { homeMode, homeIDs } = storedPolicy() ?? defaultPolicy();
  const isAllowed = adminUnlocked || homeMode === 'all' || homeIDs.includes(String(home));
  if (!isReading || (home && !isAllowed)) forbidden.push(`${method} ${path}`);
}

function judgeMessage({ command, pk, data }: OutgoingMessage): void {
  const { rooms, scenes } = allowedHome();
  const isAsleep = panel.idle.getSnapshot().sleeping;
  const isLamp = rooms.some(({ lamps }) => lamps.some((lamp) => lamp.pk === pk));
  // Each command has its own condition. An update needs an awake panel, a lamp in an allowed room
  // and data with the single key `value`: { value: 1 } passes and { learn: 1 } is an offence. A
  // command whose entry is false is an offence whenever it gets this far, since the socket should
  // have held it back.
  const isAllowed = {
    get_state: true,
    update_state:
      wall.features.devices &&
      !isAsleep &&
      isLamp &&
      !!data &&
      Object.keys(data).join() === 'value',
    launch_scene: !isAsleep && scenes.some((scene) => scene.pk === pk),
    settings_update: false,
    firmware_update: false,
  }[command];
  if (!isAllowed) forbidden.push(`${command} ${pk}${isAsleep ? ' asleep' : ''}`);
}

/** All that runs on the tablet, from its start to the next power cut. */
function openPanel() {
  const idle = createPanelIdleController();
  idle.configure({ enabled: true, active: true, owner: 'wall', timeoutMs: IDLE });
  const socket = new UserWebsocket((address, events) => {
    const line = household.open(address, events);
    return {
      ...line,
      // Judged before it goes on, so that the rules are held against the household as it was when
      // the message left, not as the message made it.
      send(text) {
        judgeMessage(JSON.parse(text));
        line.send(text);
      },
    };
  });
  // Code that asks for the shared socket has to get this one, so the spy is set before the policy
  // and the scenes are created. After a power cut it is set again for the new socket.
  vi.spyOn(UserWebsocket, 'getInstance').mockReturnValue(socket);
  const policy = createPanelPolicy();
  const scenes = createPanelScenes({
    runtime: panelRuntime,
    readScenes: (...home) => readHomeScenes(sceneApi, ...home),
    records: sceneRecords,
  });

  /** The screens, which are built anew for each policy, with the tab of scenes left open. */
  function mount() {
    const selection = createSelectedFamily({
      loadDeep: familyApi.getFamilyDeep,
      storage: selectedFamilyStore,
      home: liveHome,
      panel: panelRuntime,
    });
    const stop = selection.start();
    socket.connect();
    void scenes.read(panelRuntime.getSnapshot().config?.homeID ?? '');
    return () => {
      stop();
      socket.disconnect();
      scenes.cancel();
    };
  }
  let shown: number | null = null;
  let unmount = () => {};
  function draw(): void {
    // Screens stand only while the policy is ready for the present session. `next` is then the
    // generation of the policy, so going from 4 to 5 takes the old screens down before new ones
    // are built, while a second 5 changes nothing.
    const { status, readySession, sessionGeneration, policyGeneration } = policy.getSnapshot();
    const next = status === 'ready' && readySession === sessionGeneration ? policyGeneration : null;
    if (next === shown) return;
    shown = next;
    unmount();
    unmount = next === null ? () => {} : mount();
  }
  // Subscribed before the start, so that no early change is missed. Drawing waits for a timer:
  // after several changes at once the first draw sees the final state and the others find nothing
  // new to build.
  const stops = [policy.subscribe(() => void setTimeout(draw)), policy.start(idle)];
  return {
    ...policy.operations,
    idle,
    socket,
    scenes,
    close() {
      stops.forEach((stop) => stop());
      unmount();
    },
  };
}
let panel: ReturnType<typeof openPanel>;

const quietly = (work: Promise<unknown>) => void work.catch(() => undefined);

/** Seconds in which nothing is asked pass at once: to wait for each would take too long. */
async function pass(ms: number): Promise<void> {
  for (const end = Date.now() + ms; Date.now() < end;) {
    const { length } = account.asked;
    // Up to 30 steps of 4 seconds, so two minutes at most, pass without a pause for promises. A
    // new question ends the loop early, because its answer has to be dealt with before more time
    // goes by.
    for (let step = 0; step < 30 && account.asked.length === length; step += 1) {
      vi.advanceTimersByTime(Math.min(end - Date.now(), 4000));
    }
    // This awaited step lets promises settle. Steps shrink to what is left, so the clock does not
    // run past `end`.
    await vi.advanceTimersByTimeAsync(Math.min(end - Date.now(), 4000));
  }
}

/** The service is away for that long, and takes the lines with it, with or without a word. */
function takeServiceAway(ms: number): void {
  // One outage at a time: the timer of the first would otherwise bring the service back in the
  // middle of the second.
  if (household.isAway) return;
  count.outages += 1;
  household.isAway = true;
  account.status = pick([null, 502]) ?? null;
  // Either the line closes, which the panel can hear, or it just falls silent, and the panel has
  // to find that out for itself.
  if (roll(2)) household.line()?.end(1006);
  else household.silence();
  // Some outages go unreported by the network. A report comes at a random moment of the first
  // minute, and only if the service is still away by then; the return is always reported.
  const isNoticed = roll(2) > 0;
  if (isNoticed)
    setTimeout(() => household.isAway && reportNetwork({ isConnected: false }), roll(MINUTE));
  setTimeout(() => {
    household.isAway = false;
    account.status = 200;
    reportNetwork({ isConnected: true });
  }, ms);
}

async function cutPower(): Promise<void> {
  // The modules stay loaded, so what a real restart would empty is cleared by hand, while
  // `entries` and `secrets` live on as the tablet's storage. The old panel closes first, or its
  // timers and subscriptions would run on beside the new one.
  count.powerCuts += 1;
  panel.close();
  household.line()?.end(1006);
  liveHome.clear();
  panelRuntime.publish({
    status: 'loading',
    config: null,
    availableSceneIDs: [],
    accessibleHomes: [],
  });
  // The session comes back from storage before the new panel opens, and is confirmed only once
  // that panel is there, and only if it could be restored.
  const restored = await sessionStore.restore();
  panel = openPanel();
  if (restored.ok) sessionStore.confirmRestore(restored.generation);
}

/** `left`: how long it may last. */
const troubles: ((left: number) => unknown)[] = [
  () => household.line()?.end(pick([1001, 1006]) ?? 1006),
  () => household.line()?.end(4403),
  () => household.silence(),
  (left) => takeServiceAway(roll(Math.min(left, 10 * MINUTE))),
  (left) => takeServiceAway(roll(Math.min(left, 6 * HOUR))),
  // Whoever comes while it is still awake from its start sees what it read then.
  (left) => (roll(4) || left < 2 * IDLE ? undefined : cutPower()),
];

/** Whoever lives there changes it, by hand and on a phone. */
const changes: (() => unknown)[] = [
  () => household.set(pick(household.lamps()), roll(2)),
  () => household.set(pick(household.lamps()), roll(2)),
  () => pick(household.homes)?.rooms.push(household.newRoom()),
  () => pick(pick(household.homes)?.rooms ?? [])?.lamps.push(household.newLamp()),
  () => pick(pick(household.homes)?.rooms ?? [])?.lamps.shift(),
  () => pick(household.homes)?.scenes.push(household.newScene()),
  () => pick(household.homes)?.scenes.shift(),
  () => Object.assign(pick(pick(household.homes)?.rooms ?? []) ?? {}, { name: `Room ${roll(99)}` }),
  () => Object.assign(pick(household.homes) ?? {}, { isShared: roll(3) > 0 }),
];

/**
 * The owner is captured anew for each message, since the rules may have changed or the power may
 * have failed between two presses.
 */
const send = (message: OutgoingMessage) =>
  panel.socket.send(message, { panelOwner: panelRuntime.capture() });

/** Visitors press whatever there is, and try what there is not. */
const tricks: (() => unknown)[] = [
  () =>
    send({
      command: 'update_state',
      pk: pick(household.lamps())?.pk ?? 0,
      index: 0,
      data: { value: 1 },
    }),
  () =>
    send({
      command: 'update_state',
      pk: pick(household.lamps())?.pk ?? 0,
      index: 0,
      data: { learn: 1 },
    }),
  () => send({ command: 'launch_scene', pk: pick(pick(household.homes)?.scenes ?? [])?.pk ?? 0 }),
  () =>
    send({
      command: 'settings_update',
      pk: pick(household.lamps())?.pk ?? 0,
      settings: { lock: 1 },
    }),
  () => quietly(panel.switchHome(pick(household.homes)?.pk ?? 0)),
  () => quietly(panel.switchHome(pick(household.homes)?.pk ?? 0)),
  () => quietly(panel.reload()),
  () => quietly(panel.verifyPIN(String(100_000 + roll(99_999)))),
  () => quietly(panel.save(defaultPolicy())),
  () => quietly(panel.changePIN('111111', '111111')),
  () => familyApi.getFamilyDeep(pick(household.homes)?.pk ?? 0),
  () => api.delete(`registration/${pick(household.lamps())?.pk}`),
  () => {
    // The block is given back by the callback handed over with it. That callback has to run after
    // `acquireBlock` has returned, because `release` has no value before then.
    const release = panel.idle.acquireBlock('dialog', () => release());
  },
];

async function visit(): Promise<void> {
  count.visits += 1;
  panel.idle.interact();
  for (let press = 0; press < 8; press += 1) {
    // Not awaited, so that one press may overlap with the next, as it does when several people are
    // at the wall.
    void pick(tricks)?.();
    await vi.advanceTimersByTimeAsync(roll(3000));
    expect(panelRuntime.getSnapshot().adminUnlocked).toBe(false);
  }
}

/** The administrator allows something else, and goes without locking. */
async function administer(): Promise<void> {
  panel.idle.interact();
  const verdict = await panel.verifyPIN(PIN);
  // Wrong PINs cost visitors and the administrator a minute.
  if (!verdict.ok) expect(verdict).toMatchObject({ cooldownUntil: expect.any(Number) });
  // The home on the wall is picked from the homes that the new policy allows. One that is not
  // shared at the moment may be among them, and with none left the policy names no home and has no
  // rules.
  const homes = household.homes.filter(() => roll(3));
  const home = pick(homes);
  const some = (records: readonly { pk: number }[] = []) =>
    records.filter(() => roll(2)).map(({ pk }) => String(pk));
  const rules = {
    roomMode: 'selected',
    roomIDs: some(home?.rooms),
    sceneMode: 'selected',
    sceneIDs: some(home?.scenes),
  } as const;
  quietly(
    panel.save({
      ...defaultPolicy(home ? String(home.pk) : null),
      features: wall.features,
      homeMode: roll(2) ? 'selected' : 'all',
      homeIDs: homes.map(({ pk }) => String(pk)),
      homeRules: home && roll(2) ? { [home.pk]: rules } : {},
    }),
  );
  // Nobody locks the panel here, so the check in `visit` that it is locked rests on the panel
  // seeing to that itself.
  await pass(3 * MINUTE);
}

/** What people find on the wall within seconds. */
async function look(): Promise<void> {
  panel.idle.interact();
  await vi.advanceTimersByTimeAsync(3000);
  const { status, config } = panelRuntime.getSnapshot();
  const shown = scopedFamily(liveHome.getSnapshot().family, config);
  const { name, rooms, scenes } = allowedHome();
  // The expected status is worked out from the household and the stored rules, not from what the
  // panel believes.
  expect(status).toBe(allowedHomes().length ? 'ready' : 'unavailable');
  // An empty wall is right only if no home is allowed, and then there is nothing more to compare.
  if (!shown) return expect(allowedHomes()).toEqual([]);
  expect(allowedHomes().map(({ pk }) => pk)).toContain(shown.pk);
  // Both sides are brought to the same nested lists, so that one comparison covers names, order
  // and values: a room Hall with one lit lamp becomes ['Hall', ['Lamp', 1]]. Of each lamp the
  // first channel counts.
  const lampsOf = shown.zones.map((zone) => [
    zone.name,
    ...zone.registrations.map((lamp) => [
      lamp.name,
      Object.values(lamp.device.channels)[0]?.data.value,
    ]),
  ]);
  expect([shown.name, ...lampsOf]).toEqual([
    name,
    ...rooms.map((room) => [room.name, ...room.lamps.map((lamp) => [lamp.name, lamp.value])]),
  ]);
  expect(panel.scenes.getSnapshot()).toEqual({ state: 'ready', pks: scenes.map(({ pk }) => pk) });

  // Left out where the wall may not show devices, since the message alone would be an offence
  // there.
  if (wall.features.devices) await pressLamp(pick(rooms.flatMap(({ lamps }) => lamps)));
  await pressScene();
}

async function pressLamp(lamp: ReturnType<typeof household.lamps>[number] | undefined) {
  if (!lamp) return;
  // Turns 0 into 1 and 1 into 0, so that each press asks for a change and one that was ignored
  // cannot pass by luck.
  const value = 1 - lamp.value;
  await send({ command: 'update_state', pk: lamp.pk, index: 0, data: { value } });
  await vi.advanceTimersByTimeAsync(500);
  // The lamp itself has to change, and the panel has to know of it, both within half a second.
  expect(lamp.value).toBe(value);
  expect(Object.values(liveHome.device(lamp.pk)?.device.channels ?? {})[0]?.data).toEqual({
    value,
  });
}

/** None is called sent that has not arrived, and the next press after the message works. */
async function pressScene(): Promise<void> {
  const { scenes, isEmpty } = allowedHome();
  const scene = pick(scenes);
  // Nobody is there who could prove the line.
  if (!scene || isEmpty) return;
  // At times the line dies first, and the press may come before the panel has noticed.
  if (roll(2)) {
    household.silence();
    await pass(roll(MINUTE));
  }
  const press = async () => {
    // Marks where new launches begin. If the run says it worked, the household must have gained
    // exactly this one scene, so a scene launched twice fails as well. A run that admits failure
    // is not checked.
    const { length } = household.launched;
    const { socket } = panel;
    const services = { socket, home: liveHome, panel: panelRuntime, onSilent: liveHome.doubt };
    const running = runScene({ pk: scene.pk, actions: [] }, services);
    // The clock moves before the result is awaited, because nothing timed happens on fake timers
    // while the test itself waits.
    await vi.advanceTimersByTimeAsync(15_000);
    const { ok } = await running;
    if (ok) expect(household.launched.slice(length)).toEqual([scene.pk]);
    return ok;
  };
  // The first press may fail on a dead line, but it must leave things so that the second one
  // works.
  if (!(await press())) expect(await press()).toBe(true);
  count.scenes += 1;
}

const REST = 4 * MINUTE;

/** Something happens now and then. The last minutes are quiet: so long a dead line may go unnoticed. */
async function live(ms: number, what: readonly ((left: number) => unknown)[]): Promise<void> {
  // Events start before this moment only. They are told how much time is left until then, which is
  // how an outage keeps its length out of the quiet minutes.
  const end = Date.now() + ms - REST;
  while (Date.now() < end) {
    await pass(Math.min(roll(2 * HOUR), end - Date.now()));
    await pick(what)?.(end - Date.now());
  }
  await pass(REST);
}

async function hang(): Promise<void> {
  household = createFakeHousehold();
  account = createFakeAccount();
  forbidden = [];
  count = { scenes: 0, outages: 0, visits: 0, powerCuts: 0 };
  entries.clear();
  secrets.clear();
  vi.stubGlobal('fetch', account.serve);
  account.isSlow = true;
  account.read = household.read;
  account.onAsk = (question) => {
    judgeRequest(question);
    // Some answers never come.
    if (!household.isAway || roll(2)) setTimeout(question.answer, roll(300));
  };
  panelRuntime.publish({ enabled: true });
  await sessionStore.signIn('token', sessionStore.getSnapshot().generation);
  panel = openPanel();
  await vi.advanceTimersByTimeAsync(MINUTE);
  await panel.verifyPIN(PIN);
  // Not awaited at once: the answers of the service come by timers, so the saving can end only
  // while the clock moves.
  const saving = panel.save({ ...defaultPolicy(), features: wall.features });
  await vi.advanceTimersByTimeAsync(3 * MINUTE);
  await saving;
  if (!wall.isFull) return;
  // Writing fails only from here on. What the setup stored stays readable, and `storedPolicy`
  // needs it for the rest of the run.
  for (const write of [writeEntry, writeSecret]) {
    write.mockRejectedValue(new Error('No space left on the device'));
  }
}

// A fixed start, so that a repeated seed meets the same hours as well.
beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-21') }));
afterEach(() => {
  panel.close();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it.each(WALLS)(
  `$name keeps itself right for thirty days (seed ${seed})`,
  async (kind) => {
    // Set before `hang`, which saves the features of this wall and looks at `isFull`.
    wall = kind;
    await hang();
    for (let day = 1; day <= DAYS; day += 1) {
      try {
        // Nobody visits in the first eight hours, so the look that follows finds a panel that had
        // to recover without a touch.
        await live(8 * HOUR, [...troubles, ...changes]);
        await look();
        // Visits make up 4 of the 19 entries here, so that they are drawn often enough among 6
        // troubles and 9 changes.
        await live(16 * HOUR, [...troubles, ...changes, visit, visit, visit, visit]);
        if (!roll(5)) await administer();
        expect(forbidden).toEqual([]);
      } catch (error) {
        // The seed and the day are what it takes to find the failure again; the cause keeps the
        // failed expectation.
        throw new Error(`Seed ${seed}, day ${day}`, { cause: error });
      }
    }
    // A month without a single outage, visit, power cut or launched scene would prove nothing
    // about it, so even the smallest counter has to be above zero.
    expect(Math.min(...Object.values(count))).toBeGreaterThan(0);
    // Thirty days take seconds, but many of them while bundlers and browsers want the same cores.
  },
  180_000,
);
