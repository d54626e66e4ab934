import { beforeEach, expect, it, vi } from 'vitest';
import type { ApiResponse } from '../../core/api/response';
import { createLiveHome } from '../../core/family/liveHome';
import type { Family } from '../../core/model/types';
import { localeStore } from '../../i18n/localeStore';
import { createTarget } from '../fakeTarget';
import { readScene } from '../model/scene';
import { EMPTY_DRAFT, fromScene } from '../model/sceneDraft';
import { toCreatePayload, toUpdatePayload } from '../model/sceneRequests';
import { createSceneRecords } from '../sceneRecords';
import { createSceneEditor, isDirty } from './createSceneEditor';
import { createSceneSaver } from './createSceneSaver';

beforeEach(() => localeStore.setLocale('en'));

const { registration, channel } = createTarget(1);
const stored = readScene({
  pk: 5,
  name: 'Night',
  family: { pk: 1 },
  moments: [{ pk: 9, time: '2026-05-01T08:00:00+03:30', repeat: 2 }],
  actions: [{ pk: 3, channel: channel.pk, value: 1 }],
})!;
const refused: ApiResponse = { ok: false, problem: 'TIMEOUT_ERROR', data: null };

function start(scene = stored as typeof stored | null) {
  const home = createLiveHome();
  const load = (edit = true, registrations = [registration]) => {
    const zones = [{ pk: 2, name: 'Hall', permission: { level: 1 }, registrations }];
    const family: Family = { pk: 1, name: 'Home', permission: { edit }, zones };
    home.takeHome(family, home.moment());
    home.show({ isShown: true, isConfirmed: true });
  };
  load();
  const draft = { ...(scene ? fromScene(scene) : EMPTY_DRAFT), name: 'Evening' };
  const editor = createSceneEditor(draft, scene);
  if (!scene) {
    editor.open({ kind: 'time', editing: null });
    editor.submitTime({ repeat: 2, time: '2026-05-01T18:30:00+03:30' });
    editor.open({ kind: 'deviceEditor', slot: 'actions', device: 7, editing: null });
    editor.submitAction({ channel, value: 1 }, {});
  }
  const reply: ApiResponse = { ok: true, data: { pk: 5, name: 'Evening' } };
  /** What the service lists. */
  const listed: object[] = [];
  const api = {
    getSceneList: vi.fn(async (): Promise<ApiResponse> => ({ ok: true, data: listed })),
    createScene: vi.fn(async (): Promise<ApiResponse> => reply),
    updateScene: vi.fn(async (): Promise<ApiResponse> => reply),
    toggleScene: vi.fn(async (): Promise<ApiResponse> => reply),
  };
  const records = createSceneRecords();
  const presentations = { replace: vi.fn(async () => undefined) };
  const readHome = vi.fn();
  home.whenDoubted(readHome);
  const open = () =>
    createSceneSaver({
      editor,
      home,
      api,
      records,
      presentations,
      familyPK: 1,
    });
  const saver = open();
  const leave = saver.start();
  return { home, load, editor, api, listed, records, saver, open, leave, readHome };
}

it('creates a scene that is off and then switches it off; a second try does only that', async () => {
  const { editor, load, api, records, saver } = start(null);
  editor.edit({ active: false });
  api.toggleScene.mockResolvedValueOnce(refused);
  expect(await saver.save()).toBe(false);
  const halfSaved = { phase: null, outcome: { phase: 'activation' } };
  expect(saver.getSnapshot()).toMatchObject(halfSaved);
  load(false);
  expect(await saver.save()).toBe(false);
  expect(saver.getSnapshot()).toMatchObject(halfSaved);
  load();
  // The service tells that the scene still runs by itself: the wish to switch that off stays.
  editor.followActive(true);
  expect(await saver.save()).toBe(true);
  expect([api.createScene.mock.calls.length, api.toggleScene.mock.calls.length]).toEqual([1, 2]);
  expect(api.toggleScene).toHaveBeenLastCalledWith(5, false);
  expect(records.get(5)?.name).toBe('Evening');
});

it.each([
  ['has switched it', 2, 0],
  ['has not', 1, 1],
])('the automatic run is switched apart only where the save %s', async (_what, state, toggles) => {
  const { editor, api, saver } = start();
  editor.edit({ active: false });
  api.updateScene.mockResolvedValueOnce({ ok: true, data: { pk: 5, state } });
  expect(await saver.save()).toBe(true);
  expect(api.toggleScene).toHaveBeenCalledTimes(toggles);
});

it('refuses a moment that has passed since it was chosen, and says so', async () => {
  const { editor, api, saver } = start();
  vi.useFakeTimers({ now: Date.parse('2026-05-01T08:00:00Z'), toFake: ['Date'] });
  editor.open({ kind: 'time', editing: null });
  editor.submitTime({ repeat: 1, time: '2026-05-01T08:01:00+00:00' });
  vi.setSystemTime(Date.parse('2026-05-01T08:01:00Z'));
  expect(await saver.save()).toBe(false);
  editor.open({ kind: 'time', editing: null });
  expect(saver.getSnapshot().error).toMatch(/already passed/);
  editor.submitTime({ repeat: 1, time: '2026-05-01T08:09:00+00:00' });
  expect(saver.getSnapshot().error).toBeNull();
  expect(api.updateScene).not.toHaveBeenCalled();
  vi.useRealTimers();
});

it('changes the scene that it has made, also when the builder was gone in between', async () => {
  const { editor, api, saver, open } = start(null);
  expect(await saver.save()).toBe(true);
  editor.edit({ name: 'Later' });
  expect(await open().save()).toBe(true);
  expect([api.createScene.mock.calls.length, api.updateScene.mock.calls.length]).toEqual([1, 1]);
});

it('says why nothing was saved, and joins a second press to the first', async () => {
  const { api, saver } = start();
  api.updateScene.mockResolvedValueOnce(refused);
  expect(await Promise.all([saver.save(), saver.save()])).toEqual([false, false]);
  expect(api.updateScene).toHaveBeenCalledTimes(1);
  expect(saver.getSnapshot()).toMatchObject({ phase: null, outcome: null });
  expect(saver.getSnapshot().error).toBe('Communication was not established.');
  expect(await saver.save()).toBe(true);
});

/** The stored scene, as the service lists it after somebody changed it. */
const changed = (fields: object) => ({
  pk: 5,
  name: 'Night',
  family: { pk: 1 },
  state: 1,
  moments: [{ pk: 9, time: '2026-05-01T08:00:00+03:30', repeat: 2 }],
  actions: [{ pk: 3, channel: channel.pk, value: 1 }],
  ...fields,
});
const otherActions = [{ pk: 4, channel: channel.pk, value: 0 }];

it('believes the list of scenes and not a lost reply, for a changed scene and for a new one', async () => {
  const known = start();
  known.api.updateScene.mockImplementationOnce(async () => {
    known.listed.push(changed({ name: 'Evening' }));
    return refused;
  });
  expect(await known.saver.save()).toBe(true);

  const made = start(null);
  made.editor.edit({ name: 'Morning' });
  made.api.createScene.mockImplementationOnce(async () => {
    const { moments, actions } = toCreatePayload(made.editor.getSnapshot().draft, 1, {
      [channel.pk]: { registration, channel },
    });
    const numbered = (entries: object[]) => entries.map((entry, pk) => ({ pk: pk + 1, ...entry }));
    const parts = { moments: numbered(moments), actions: numbered(actions) };
    made.listed.push({ pk: 8, name: 'Morning', state: 1, ...parts });
    made.api.getSceneList.mockResolvedValueOnce(refused);
    return refused;
  });
  // Nobody can tell yet: the next press looks first, and changes the scene that it finds.
  expect(await made.saver.save()).toBe(false);
  expect(await made.saver.save()).toBe(true);
  expect(made.api.createScene).toHaveBeenCalledTimes(1);
  expect(made.api.updateScene).toHaveBeenLastCalledWith(8, expect.anything());
});

it('keeps what was entered when somebody deletes the scene, and makes it anew at the next press', async () => {
  const { editor, api, saver } = start();
  api.updateScene.mockResolvedValueOnce({ ...refused, status: 404 });
  expect(await saver.save()).toBe(false);
  expect(saver.getSnapshot().error).toMatch(/deleted/);
  expect(isDirty(editor.getSnapshot())).toBe(true);
  expect(await saver.save()).toBe(true);
  expect(api.updateScene).toHaveBeenCalledTimes(1);
  expect(api.createScene.mock.lastCall).toMatchObject([{ family: 1, name: 'Evening' }]);
});

it('has the home read when the service refuses the scene: a device of it may have been deleted', async () => {
  const { api, load, saver, readHome } = start(null);
  readHome.mockImplementation(() => load(true, []));
  const data = { error: 'The scene uses a device that is not in this home.' };
  api.createScene.mockResolvedValueOnce({ ...refused, status: 400, data });
  expect(await saver.save()).toBe(false);
  expect(saver.getSnapshot().error).toBe(data.error);
  expect(await saver.save()).toBe(false);
  expect(saver.getSnapshot().error).toMatch(/unavailable item/);
  expect([api.createScene.mock.calls.length, readHome.mock.calls.length]).toEqual([1, 1]);
});

it('leaves alone what somebody else changed elsewhere in the scene', async () => {
  const { editor, api, listed, saver } = start();
  editor.edit({ description: 'Mine' });
  listed.push(changed({ name: 'Theirs', actions: otherActions }));
  expect(await saver.save()).toBe(true);
  expect(api.updateScene).toHaveBeenLastCalledWith(5, {
    ...toUpdatePayload(editor.getSnapshot().draft, readScene(listed[0])!, {
      [channel.pk]: { registration, channel },
    }),
    name: 'Theirs',
    description: 'Mine',
    delete_actions: [4],
  });
});

it('asks before it undoes somebody else’s actions, and loses neither version', async () => {
  const { editor, api, listed, saver } = start();
  const [mine] = editor.getSnapshot().draft.actions;
  editor.remove('actions', mine!.id);
  editor.open({ kind: 'deviceEditor', slot: 'actions', device: 7, editing: null });
  editor.submitAction({ channel, value: 1, data: { brightness: 5 } }, {});
  const entered = editor.getSnapshot().draft.actions;
  listed.push(changed({ actions: otherActions }));
  expect(await saver.save()).toBe(false);
  expect(saver.getSnapshot()).toMatchObject({
    error: null,
    rival: { scene: { pk: 5 }, mine: null },
  });
  expect(api.updateScene).not.toHaveBeenCalled();
  saver.compare();
  expect(editor.getSnapshot().draft.actions).toMatchObject([{ value: 0 }]);
  saver.compare();
  expect(editor.getSnapshot().draft.actions).toBe(entered);
  expect(await saver.saveOver()).toBe(true);
  expect(api.updateScene.mock.lastCall).toMatchObject([5, { delete_actions: [4] }]);
});

it('waits while the home is read, and sends nothing that the new home cannot hold', async () => {
  const { home, load, api, saver } = start();
  const waiting = () => {
    home.show({ isShown: true, isConfirmed: false });
    return saver.save();
  };
  const withoutLamp = waiting();
  expect(saver.getSnapshot().phase).toBe('cloud');
  load(true, []);
  expect(await withoutLamp).toBe(false);
  const withoutRight = waiting();
  load(false);
  expect(await withoutRight).toBe(false);
  expect(saver.getSnapshot().error).toMatch(/permission/i);
  expect(api.updateScene).not.toHaveBeenCalled();
});

it('ends silently when the screen goes', async () => {
  const { api, saver, leave, editor } = start();
  const before = editor.getSnapshot();
  api.updateScene.mockImplementationOnce(async () => {
    leave();
    return { ok: true, data: null };
  });
  expect(await saver.save()).toBe(false);
  expect(editor.getSnapshot()).toBe(before);
});
