import { afterAll, expect, it, vi } from 'vitest';
import { startCloud } from '../../cloud/server';
import { ask } from '../../cloud/testClient';
import type { Move } from '../core/api/reorder';
import type { FamilySummary } from '../core/model/types';
import { createFakeChance } from '../core/shapes/fakeChance';

vi.mock('../platform/appState');
vi.mock('../platform/buildSettings');
vi.mock('../platform/dataStore');
vi.mock('../platform/network');
vi.mock('../platform/randomId');
vi.mock('../platform/reload');
vi.mock('../platform/secureStore');

/**
 * Two people change one home at once, over a line that is slow and loses requests and replies. What
 * was accepted must stand in the end. One of them has several homes, and a line that dies for a while.
 * `SEED=… npm test unit twoPeople` repeats a run.
 */
const { seed, roll, pick } = createFakeChance();
const STEPS = 2000;

const cloud = await startCloud();
afterAll(() => cloud.close());
vi.stubEnv('TEST_SERVER', cloud.url);
const reach = fetch;

/** Requests and replies on their way. One moves at a time, so that a seed always brings the same run. */
const road: (() => Promise<void>)[] = [];
let isCalm = true;
/** Whose line is dead, by their tokens. */
const dead = new Set<string>();
let deaths = 0;
/** Every change that an app sent by itself, not counting what the line repeated. */
const sent: string[] = [];
/** The names in what the line sent twice by itself. */
const repeated: unknown[] = [];

/** Marks what the test itself reads, past the line. */
const WITNESS = 'Witness';
/** What was read in vain: the line does not lose the same reading twice in a row. */
const lastLost = new Set<string>();
const LOST = new TypeError('Failed to fetch');

async function send(address: string, request: RequestInit): Promise<Response> {
  const isChange = request.method !== 'GET';
  const body = request.body instanceof FormData ? [...request.body] : request.body;
  if (isChange) sent.push(`${request.method} ${address} ${JSON.stringify(body)}`);
  if (isCalm || new Headers(request.headers).has(WITNESS)) return reach(address, request);
  const token = new Headers(request.headers).get('Authorization') ?? '';
  if (dead.has(token)) throw LOST;
  return new Promise((resolve, reject) => {
    const mayLose = (sides: number) => {
      if (dead.has(token)) return true;
      const about = `${token} ${address}`;
      const isLost = roll(sides) === 0 && (isChange || !lastLost.delete(about));
      if (isLost && !isChange) lastLost.add(about);
      return isLost;
    };
    const serve = async () => {
      // What was sent arrives, also when the app has given it up meanwhile.
      const reply = await reach(address, { ...request, signal: null });
      return new Response(await reply.text(), reply);
    };
    const goBack = (reply: Response) => async () => {
      if (!mayLose(8)) return resolve(reply);
      // The connection broke: a browser may ask again by itself, and nobody is told.
      if (isChange && !dead.has(token) && roll(2)) {
        if (request.body instanceof FormData) repeated.push(request.body.get('name'));
        road.push(goBack(await serve()));
      } else reject(LOST);
    };
    road.push(async () => {
      if (mayLose(12)) reject(LOST);
      else road.push(goBack(await serve()));
    });
  });
}

/** What the service has, read past the line. */
async function read<T>(token: string, path: string): Promise<T> {
  const headers = { [WITNESS]: 'yes' };
  return Object((await ask(cloud, 'GET', path, { token, headers })).body);
}

/** One person's app: its own session, home and scenes. */
async function openApp(phone_number: string, password: string) {
  vi.resetModules();
  const { userApi } = await import('../core/api/endpoints/userApi');
  const { sessionStore } = await import('../core/session/sessionStore');
  const { familyApi } = await import('../core/api/endpoints/familyApi');
  const { zoneApi } = await import('../core/api/endpoints/zoneApi');
  const { memberApi } = await import('../core/api/endpoints/memberApi');
  const { accessApi } = await import('../core/api/endpoints/accessApi');
  const { registrationApi } = await import('../core/api/endpoints/registrationApi');
  const { sceneApi } = await import('../core/api/endpoints/sceneApi');
  const { createWrite } = await import('../core/api/write');
  const { liveHome } = await import('../core/family/liveHome');
  const { createSelectedFamily } = await import('../core/selection/createSelectedFamily');
  const { panelRuntime } = await import('../core/panel/panelRuntime');
  const { selectedFamilyStore } = await import('../core/storage/selectedFamilyStore');
  const { deviceKindOf } = await import('../core/model/deviceKinds');
  const { createListOrder } = await import('../ui/lists/createListOrder');
  const form = await import('../admin/registration/registrationForm');
  const { EMPTY_DRAFT, fromScene } = await import('../scenes/model/sceneDraft');
  const { sceneRecords } = await import('../scenes/sceneRecords');
  const { createSceneEditor } = await import('../scenes/builder/createSceneEditor');
  const { createSceneSaver } = await import('../scenes/builder/createSceneSaver');
  const { createScenePaginationController } =
    await import('../scenes/list/createScenePaginationController');
  const { sceneChannelsOf } = await import('../scenes/model/sceneTargets');
  const { createApiResource } = await import('../core/api/apiResource');
  const { isValidFamilyList } = await import('../core/model/validate');
  const { registerNoticePresenter } = await import('../core/notices');
  const { shownFamilyID } = await import('../core/selection/selection');
  const { createHomes } = await import('../home/createHomes');

  const login = { phone_number, password, country: 1, app_id: phone_number };
  const device = { device_name: 'Test', app_version: '5.7.6', platform: 'android' } as const;
  const reply = await userApi.login({ ...login, ...device });
  const { token } = Object(reply.data);
  await sessionStore.signIn(token, reply.sessionGeneration);
  const home = createSelectedFamily({
    loadDeep: familyApi.getFamilyDeep,
    storage: selectedFamilyStore,
    home: liveHome,
    panel: panelRuntime,
  });
  home.start();
  await home.operations.loadFamily({ pk: 1, name: '' });
  const scenes = createScenePaginationController({
    requestPage: (page, options) => sceneApi.getSceneList(1, page, options),
    isInFront: () => true,
    records: sceneRecords,
    tidyUp: async () => undefined,
  });

  /** Sends a change as a form does, and answers whether the person was told that it is done. */
  const write = async <Args extends readonly unknown[]>(
    endpoint: Parameters<typeof createWrite<Args>>[0],
    ...args: Args
  ) => (await createWrite(endpoint, { action: 'Save', isAllowed: () => true }).request(...args)).ok;

  const list = createApiResource(familyApi.getFamilyList, { validate: isValidFamilyList }, () => 0);
  const homes = createHomes({
    selection: home.operations,
    home: liveHome,
    requestFamilies: list.request,
    openHomeCreation: () => undefined,
  });
  // What it tries by itself comes with the clock: here the dice decide.
  homes.close();
  /** The home that somebody pressed and that has neither come nor failed to. */
  let pressed: unknown = null;
  /** The home that was on the screen last. */
  let last = home.getSnapshot().selectedFamily;
  /** What was said of lost homes since they were on the screen. */
  let told = '';
  let shownID = shownFamilyID(home.getSnapshot());
  registerNoticePresenter(({ description, onRead }) => (told += onRead ? description : ''));
  home.subscribe((selection) => {
    homes.selectionRestored();
    const id = shownFamilyID(selection);
    if (id !== shownID) homes.homeShown((shownID = id));
    const { selectedFamily: shown, status } = selection;
    if (!shown) return;
    const isPressed = shown.pk === pressed;
    if (status === 'ready') pressed = null;
    if (shown.pk === last?.pk) return;
    if (last && !isPressed && !told.includes(last.name))
      unasked.push(`${last.name}: ${shown.name}`);
    told = told.replaceAll(shown.name, '');
    last = shown;
  });

  return {
    token: String(token),
    homes: {
      shown: () => Number(home.getSnapshot().selectedFamily?.pk ?? 0),
      isLost: (name: string) => told.includes(name),
      listed: () => list.getSnapshot().data ?? [],
      open(it: FamilySummary) {
        pressed = it.pk;
        return homes.selectFamily(it);
      },
      /** As the form for a new home does. */
      async add(name: string, firstName: string) {
        const makeBody = (picture?: string) => {
          const body = new FormData();
          body.append('name', name);
          if (picture !== undefined) body.append('family_pic', picture);
          return body;
        };
        const reply = await createWrite(familyApi.createFamily, { action: 'Save' }).request({
          name,
          firstName,
          body: makeBody(''),
          change: { over: () => makeBody(), isIn: (now) => now.name === name },
        });
        if (!reply.ok) return false;
        void this.open(Object(reply.data));
        return true;
      },
      /** As the menu of the home does. */
      async leave({ pk, name }: FamilySummary) {
        told += name;
        const isLeft = await write(familyApi.deleteFamily, pk);
        if (!isLeft) told = told.replaceAll(name, '');
        else if (this.shown() === pk) await home.operations.clearSelectedFamily();
      },
      addRoom: (pk: number, name: string, firstName: string) =>
        write(zoneApi.createZone, pk, name, firstName),
      lookAgain: () => homes.refresh(),
      /** The line is back. */
      reconnect() {
        homes.connectionChanged('reconnecting');
        homes.connectionChanged('connected');
      },
    },
    rooms: () => liveHome.getSnapshot().family?.zones ?? [],
    room: {
      add: (name: string) => write(zoneApi.createZone, 1, name),
      rename: (pk: number, name: string) => write(zoneApi.updateZone, pk, name),
      remove: (pk: number) => write(zoneApi.deleteZone, pk),
      async step(pk: number, places: number) {
        const listed = liveHome.getSnapshot().family?.zones.map((zone) => zone.pk) ?? [];
        const asked: Move[] = [];
        const order = createListOrder(listed, {
          save(move) {
            asked.push(move);
            return zoneApi.setOrderZone(1, move);
          },
          readBack: async () => undefined,
          reload: async () => ({ ok: true }),
          onUnseenFailure: () => undefined,
        });
        await order.step(pk, places);
        return order.getSnapshot().reorderFailed ? undefined : asked[0];
      },
    },
    members: {
      add: (user_id: string) => write(memberApi.createMember, 2, { user_id }),
      remove: (pk: number) => write(memberApi.deleteMember, pk),
    },
    allow: (member: number, access: number, level: 1 | 2 | 3) =>
      write(accessApi.updateAccess, member, access, { level }),
    /** Where its form shows a device. */
    roomOf: (pk: number) => liveHome.device(pk)?.zone?.pk,
    removeDevice: (pk: number) => write(registrationApi.deleteRegistration, pk),
    /** Changes a device by a form that was filled from what this app knows of it. */
    changeDevice(pk: number, fields: { name?: string; zone?: { pk: number; name: string } }) {
      const registration = liveHome.device(pk);
      if (!registration) return Promise.resolve(false);
      const initial = form.buildInitialRegistrationValues(registration);
      const change = form.registrationChange(initial, { ...initial, ...fields });
      return write(registrationApi.updateRegistration, pk, change);
    },
    /** What its form says that a scene does with the lamp. */
    lampIn(pk: number) {
      const channel = liveHome.device(LAMP)?.device.channels;
      const lamp = Array.isArray(channel) ? channel[0]?.pk : undefined;
      return sceneRecords.get(pk)?.actions.find((action) => action.channel === lamp)?.value;
    },
    async saveScene(pk: number | null, { name, value }: { name?: string; value?: number }) {
      const scene = pk === null ? null : sceneRecords.get(pk);
      const editor = createSceneEditor(scene ? fromScene(scene) : EMPTY_DRAFT, scene);
      if (name) editor.edit({ name });
      const lamp = liveHome.device(LAMP);
      const channel = lamp && sceneChannelsOf(lamp)[0];
      if (channel && value !== undefined) {
        editor.open({ kind: 'deviceEditor', slot: 'actions', device: LAMP, editing: null });
        editor.submitAction({ channel, value, data: {} }, deviceKindOf(lamp));
      }
      if (!scene) {
        editor.open({ kind: 'time', editing: null });
        editor.submitTime({ repeat: 2, time: '2026-05-01T08:00:00+03:30' });
      }
      const saver = createSceneSaver({
        editor,
        familyPK: 1,
        home: liveHome,
        api: sceneApi,
        records: sceneRecords,
        presentations: { replace: async () => undefined },
      });
      saver.start();
      return saver.save();
    },
    async refresh() {
      await home.operations.refreshSelectedFamily();
      await scenes.refresh();
      const hasMore = () => {
        const { nextPage, moreError } = scenes.getSnapshot();
        return nextPage !== null && !moreError;
      };
      while (hasMore()) await scenes.loadMore();
    },
    /** What its screens show. */
    shown: () => ({
      rooms: liveHome.getSnapshot().family?.zones.map(({ pk, name, registrations }) => ({
        pk,
        name,
        devices: registrations.map((device) => ({ pk: device.pk, name: device.name })),
      })),
      scenes: scenes.getSnapshot().data?.map((pk) => ({ pk, name: sceneRecords.get(pk)?.name })),
    }),
  };
}
type App = Awaited<ReturnType<typeof openApp>>;

interface Entry {
  pk: number;
  name: string;
}
interface Home {
  zones: (Entry & { registrations: (Entry & { device: { channels: Entry[] } })[] })[];
}
interface Listed {
  results: (Entry & { actions: { channel: number; value: number }[] })[];
  next: string | null;
}

const MEMBER = 1001;
/** Rooms that stay. */
const ROOMS = [1, 2, 3, 4, 5];
const DEVICES = [1, 2, 3, 9, 10, 14, 15];
const SCENES = [1, 2, 3, 4];
/** Which the scenes switch. */
const LAMP = 2;
/** No scene needs them. */
const SPARE_DEVICES = [11, 12, 13];

/** All that may be so in the end, by what it is about, such as "device 3 name". */
const possible = new Map<string, Set<unknown>>();

const AS_BEFORE = 'as in the beginning';

/** A change that was accepted must hold. One that failed may have been done, if only its reply was lost. */
function note(about: string, value: unknown, isAccepted: boolean): void {
  const earlier = possible.get(about) ?? new Set([AS_BEFORE]);
  possible.set(about, isAccepted ? new Set([value]) : earlier.add(value));
}

/** Homes that came to the screen though nobody had asked for them or was told of a loss. */
const unasked: string[] = [];

/** Rooms and homes by the names that their forms held, the last one first. */
interface Making {
  names: string[];
  /** The home in which the form for a room was opened. */
  home: number | null;
  isDone: boolean;
}
const makings: Making[] = [];

/** Counts how often the line moved something. */
let now = 0;
let sleepers: { until: number; wake: () => void }[] = [];
const sleep = (moves: number) =>
  new Promise<void>((wake) => sleepers.push({ until: now + moves, wake }));
function wakeSleepers(): void {
  now += 1;
  const due = sleepers.filter(({ until }) => until <= now);
  sleepers = sleepers.filter((sleeper) => !due.includes(sleeper));
  due.forEach(({ wake }) => wake());
}

const GONE = undefined;
let count = 0;
const fresh = (what: string) => `${what} ${(count += 1)}`;

/** A form whose Save somebody presses until it works, now and then with another name, or opened anew. */
async function insist(
  home: number | null,
  press: (name: string, firstName: string) => Promise<boolean | null>,
) {
  const making: Making = { names: [fresh('Corner')], home, isDone: false };
  makings.push(making);
  let first = making.names[0]!;
  for (let presses = 0; presses < 8 && !making.isDone; presses += 1) {
    const change = roll(5);
    if (change === 0) making.names.unshift(fresh('Corner'));
    if (change === 1) first = making.names[0]!;
    const isDone = await press(making.names[0]!, first);
    if (isDone === null) return;
    making.isDone = isDone;
    if (!isDone) await sleep(roll(60));
  }
}

/** What somebody does who has several homes. */
function planHomes({ homes, token }: App): { thing: string; run: () => Promise<unknown> } | null {
  const shown = homes.shown();
  const listed = homes.listed();
  const home = listed.find(({ pk }) => pk === shown);
  const visit = () => {
    const next = pick([...listed, ...listed.filter(({ pk }) => pk === 1 || pk === 2)]);
    return next ? { thing: 'hands', run: () => homes.open(next) } : null;
  };
  const addRoom = () => {
    // In the first home somebody may be putting the rooms in order.
    if (!home || shown === 1) return null;
    // The form goes with its home. Else the room goes into the one on the screen.
    const press = async (name: string, firstName: string) =>
      homes.isLost(home.name) ? null : homes.addRoom(homes.shown(), name, firstName);
    return { thing: 'hands', run: () => insist(shown, press) };
  };
  const addHome = () => {
    if (listed.length > 4) return null;
    return { thing: 'hands', run: () => insist(null, (...names) => homes.add(...names)) };
  };
  const leave = () =>
    home && shown !== 1 && shown !== 3 ? { thing: 'hands', run: () => homes.leave(home) } : null;
  const lose = () => ({
    thing: 'line',
    async run() {
      dead.add(`Token ${token}`);
      deaths += 1;
      await sleep(20 + roll(80));
      dead.delete(`Token ${token}`);
      homes.reconnect();
    },
  });
  const look = () => ({ thing: 'look at homes', run: () => homes.lookAgain() });
  return pick([visit, visit, addRoom, addRoom, addHome, leave, lose, look])?.() ?? null;
}

/** The owner lets the other person into the second home, and puts them out. */
async function invite({ token, members }: App): Promise<void> {
  const { members: all } = await read<{ members: Entry[] }>(token, 'member/list/2');
  const [member] = all;
  await (member ? members.remove(member.pk) : members.add(guest));
  await sleep(150);
}

/**
 * What a person does next: which record it writes, and the change. Forms know what their app last
 * read, which the other person has often changed since. Each field belongs to one of the two, so that
 * it is clear who was last.
 */
function plan(app: App, who: number): { thing: string; run: () => Promise<void> } | null {
  const own = (pks: readonly number[]) => pick(pks.filter((pk) => pk % 2 === who)) ?? 1;
  const others = (pks: readonly number[]) => pick(pks.filter((pk) => pk % 2 !== who)) ?? 1;
  const change = (thing: string, field: string, value: unknown, ask: () => Promise<boolean>) => ({
    thing,
    run: async () => note(`${thing} ${field}`, value, await ask()),
  });
  const nameRoom = () => {
    const [pk, name] = [own(ROOMS), fresh('Room')];
    return change(`room ${pk}`, 'name', name, () => app.room.rename(pk, name));
  };
  const nameDevice = () => {
    const [pk, name] = [own(DEVICES), fresh('Device')];
    return change(`device ${pk}`, 'name', name, () => app.changeDevice(pk, { name }));
  };
  const moveDevice = () => {
    const pk = others(DEVICES);
    // Whoever chooses the room that the form shows already has changed nothing.
    const to = pick(ROOMS.filter((room) => room !== app.roomOf(pk))) ?? 1;
    const zone = { pk: to, name: '' };
    return change(`device ${pk}`, 'room', to, () => app.changeDevice(pk, { zone }));
  };
  const addRoom = () => {
    const name = fresh('New room');
    return { thing: 'rooms', run: async () => note(name, name, await app.room.add(name)) };
  };
  const removeRoom = () => {
    const added = app.rooms().find(({ name }) => name.startsWith('New room'));
    if (!added) return null;
    const { pk, name } = added;
    const run = async () => {
      note(`${name} ${pk}`, name, true);
      note(`${name} ${pk}`, GONE, await app.room.remove(Number(pk)));
      // The line may have made two of them.
      note(name, GONE, false);
    };
    return { thing: 'rooms', run };
  };
  const order = () => ({
    thing: 'rooms',
    async run() {
      const before = deaths;
      const move = await app.room.step(pick(ROOMS) ?? 1, roll(2) ? 1 : -1);
      // Nobody can tell over a dead line how often it had sent the move.
      if (dead.size > 0 || deaths > before) return;
      const order = (await read<Entry[]>(app.token, 'zone/list/1')).map(({ pk }) => pk);
      const next = order[order.indexOf(Number(move?.item)) + 1];
      const wanted = move?.before.find((pk) => order.includes(Number(pk)));
      if (move && next !== wanted) misplaced.push(`${move.item} before ${next}, not ${wanted}`);
    },
  });
  const nameScene = () => {
    const [pk, name] = [own(SCENES), fresh('Scene')];
    return change(`scene ${pk}`, 'name', name, () => app.saveScene(pk, { name }));
  };
  const setScene = () => {
    const pk = others(SCENES);
    // As with rooms: what the form says already is no change.
    const value = app.lampIn(pk) === 1 ? 0 : 1;
    return change(`scene ${pk}`, 'lamp', value, () => app.saveScene(pk, { value }));
  };
  const addScene = () => {
    const name = fresh('New scene');
    const run = async () => note(name, name, await app.saveScene(null, { name, value: 1 }));
    return { thing: name, run };
  };
  const removeDevice = () => {
    const pk = pick(SPARE_DEVICES) ?? 4;
    const thing = `device ${pk}`;
    const run = async () => note(`${thing} name`, GONE, await app.removeDevice(pk));
    return { thing, run };
  };
  const allow = () => {
    const [pk, level] = [pick(access.pks) ?? 0, pick([1, 2, 3] as const) ?? 1];
    return change(`access ${pk}`, 'level', level, () => app.allow(access.member, pk, level));
  };
  const look = () => ({ thing: `look ${who}`, run: () => app.refresh() });
  const letIn = () => ({ thing: 'members', run: () => invite(app) });
  const rare = pick([addRoom, addRoom, removeRoom, addScene, removeDevice]) ?? addRoom;
  const usual = [nameRoom, nameDevice, moveDevice, order, nameScene, setScene, look, look];
  return pick([...usual, rare, ...(who === 0 ? [allow, letIn] : [look])])?.() ?? null;
}

/** The code of the person with several homes. */
let guest = '';
/** Rooms that stood elsewhere than where they were put. */
const misplaced: string[] = [];
/** What a third person may do in the rooms: the owner's business alone. */
let access: { member: number; pks: number[] } = { member: 0, pks: [] };

/** All that the service has, by what it is about. */
async function readTruth(token: string) {
  const { zones } = await read<Home>(token, 'family/deep/1');
  const levels = await read<{ pk: number; level: number }[]>(token, `access/list/${access.member}`);
  const scenes: Listed['results'] = [];
  for (let page = 1, hasMore = true; hasMore; page += 1) {
    const { results, next } = await read<Listed>(token, `v1/scene/list/1?page=${page}`);
    scenes.push(...results);
    hasMore = next !== null;
  }
  const devices = zones.flatMap((zone) =>
    zone.registrations.map((device) => ({ zone, ...device })),
  );
  const lamp = devices.find(({ pk }) => pk === LAMP)?.device.channels[0]?.pk;
  const facts = new Map<string, unknown>([
    ...zones.flatMap(({ pk, name }): [string, unknown][] => [
      [`room ${pk} name`, name],
      [`${name} ${pk}`, name],
      [name, name],
    ]),
    ...devices.flatMap(({ pk, name, zone }): [string, unknown][] => [
      [`device ${pk} name`, name],
      [`device ${pk} room`, zone.pk],
    ]),
    ...scenes.flatMap(({ pk, name, actions }): [string, unknown][] => [
      [`scene ${pk} name`, name],
      [`scene ${pk} lamp`, actions.find(({ channel }) => channel === lamp)?.value],
      [name, name],
    ]),
    ...levels.map(({ pk, level }): [string, unknown] => [`access ${pk} level`, level]),
  ]);
  const shown = {
    rooms: zones.map(({ pk, name, registrations }) => ({
      pk,
      name,
      devices: registrations.map((device) => ({ pk: device.pk, name: device.name })),
    })),
    scenes: scenes.map(({ pk, name }) => ({ pk, name })),
  };
  return { facts, shown };
}

/** Somebody who may do little: the owner decides what. */
async function inviteThird(token: string) {
  const phone = { phone_number: '7700900300', country: 1, reason: 1 };
  const person = { first_name: 'Third', last_name: 'Person', password: 'third-pass' };
  const app = { app_id: 'third', device_name: 'Test', app_version: 5.76, platform: 'android' };
  await ask(cloud, 'POST', 'v1/code/send/ORIVAN', { json: phone });
  const { body } = await ask(cloud, 'POST', 'user/signup', {
    json: { ...phone, ...person, ...app, code: '123456' },
  });
  const info = await ask(cloud, 'GET', 'user/info', { token: Object(body).token });
  const json = { user_id: Object(info.body).user_id };
  const member = Object((await ask(cloud, 'POST', 'member/1', { token, json })).body).pk;
  const list = await read<Entry[]>(token, `access/list/${member}`);
  access = { member, pks: list.map(({ pk }) => pk) };
}

/** Nothing was made twice, but by the line itself, and no room in another home than its form's. */
async function checkMakings(apps: readonly App[]): Promise<void> {
  const homes = new Map<number, Entry & { rooms: Entry[] }>();
  for (const { token } of apps) {
    for (const home of await read<Entry[]>(token, 'family/list')) {
      homes.set(home.pk, { ...home, rooms: await read<Entry[]>(token, `zone/list/${home.pk}`) });
    }
  }
  for (const { names, home, isDone } of makings) {
    const places = home === null ? [...homes.values()] : (homes.get(home)?.rooms ?? []);
    const made = places.filter(({ name }) => names.includes(name));
    const extra = repeated.filter((name) => names.includes(String(name))).length;
    const about = `${names.join(', ')} in ${home}`;
    expect(made.length, about).toBeLessThanOrEqual(1 + extra);
    const isThere = home !== null && homes.has(home);
    if (isDone && isThere) expect(made.map(({ name }) => name)).toContain(names[0]);
    const others = [...homes.values()].filter(({ pk }) => pk !== home);
    const strays = others.flatMap(({ rooms }) => rooms.map(({ name }) => name));
    expect(
      strays.filter((name) => names.includes(name)),
      about,
    ).toEqual([]);
  }
}

const turn = () => new Promise((resolve) => setImmediate(resolve));

it(`keeps what two people change at once (seed ${seed})`, async () => {
  vi.stubGlobal('fetch', send);
  const owner = await openApp('7700900101', 'owner-pass');
  const { token } = owner;
  await ask(cloud, 'PUT', `member/${MEMBER}`, { token, json: { is_admin: true } });
  await inviteThird(token);
  const apps = [owner, await openApp('7700900102', 'member-pass')];
  guest = (await read<{ user_id: string }>(apps[1]!.token, 'user/info')).user_id;
  for (const app of apps) await app.refresh();
  const before = await readTruth(token);
  sent.length = 0;
  isCalm = false;

  /**
   * Between the last reading of a record and its writing lies one way over the line, and the service
   * takes no version with it: just then nobody else writes the same record.
   */
  const busy = new Set<string>();
  const start = (who: number) => {
    const app = apps[who]!;
    const isAway = app.homes.shown() !== 1;
    const next = who === 1 && (isAway || roll(3) === 0) ? planHomes(app) : plan(app, who);
    if (!next || busy.has(next.thing)) return;
    busy.add(next.thing);
    void next.run().finally(() => busy.delete(next.thing));
  };
  for (let step = 0; step < STEPS || busy.size > 0; step += 1) {
    if (step < STEPS && busy.size < 6 && roll(3) === 0) start(roll(2));
    const [move] = road.length ? road.splice(roll(road.length), 1) : [];
    await move?.();
    await turn();
    wakeSleepers();
    if (step > 20 * STEPS) throw new Error(`Still waiting: ${[...busy].join(', ')}`);
  }
  isCalm = true;
  while (road.length > 0) {
    await road.shift()?.();
    await turn();
  }
  await apps[1]!.homes.lookAgain();
  expect(unasked).toEqual([]);
  await checkMakings(apps);
  await apps[1]!.homes.open({ pk: 1, name: '' });
  // On a quiet line nobody is refused, however old what their app knows is.
  for (const app of apps) {
    for (const pk of SCENES) {
      const name = fresh('Scene');
      expect(await app.saveScene(pk, { name })).toBe(true);
      note(`scene ${pk} name`, name, true);
    }
  }
  for (const app of apps) await app.refresh();

  const { facts, shown } = await readTruth(token);
  for (const [about, values] of possible) {
    const allowed = [...values].map((value) =>
      value === AS_BEFORE ? before.facts.get(about) : value,
    );
    expect(allowed, about).toContain(facts.get(about));
  }
  expect(misplaced).toEqual([]);
  for (const app of apps) expect(app.shown()).toEqual(shown);
  const creations = sent.filter((text) => /^POST .*\/(?:zone\/1|create) /.test(text));
  expect(creations).toEqual([...new Set(creations)]);
  const accepted = [...possible.values()].filter((values) => values.size === 1);
  expect(accepted.length).toBeGreaterThan(20);
});
