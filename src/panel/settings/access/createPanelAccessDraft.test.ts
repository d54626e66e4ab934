import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { ApiResponse } from '../../../core/api/response';
import { createLiveHome } from '../../../core/family/liveHome';
import type { Family } from '../../../core/model/types';
import { createPanelRuntime } from '../../../core/panel/panelRuntime';
import { defaultPolicy } from '../../../core/panel/policy';
import type { PanelPolicy } from '../../../core/panel/types';
import { createPanelAccessDraft } from './createPanelAccessDraft';

const HOMES = [
  { pk: 1, name: 'Home' },
  { pk: 2, name: 'Villa' },
];
const SCENES = [
  { pk: 5, name: 'Morning' },
  { pk: 6, name: 'Night' },
];
const ROOMS = [{ pk: 10, name: 'Hall', permission: { level: 2 }, registrations: [] }];
const familyOf = (pk: string): Family => ({ pk: Number(pk), name: 'Home', zones: ROOMS });
const offline = { ok: false, problem: 'CONNECTION_ERROR', data: null } as const;

const rules: PanelPolicy = {
  ...defaultPolicy('1'),
  homeMode: 'selected',
  homeIDs: ['1', '2', '9'],
};

/** The service answers at once, unless a test has it wait. */
function openEditor({ config = rules as PanelPolicy | null } = {}) {
  const home = createLiveHome();
  home.takeHome({ ...familyOf('1'), zones: [] }, home.moment());
  home.show({ isShown: true, isConfirmed: true });
  const runtime = createPanelRuntime(home);
  runtime.publish({ enabled: true, status: 'ready', adminUnlocked: true, config });
  const service = {
    list: vi.fn(async (): Promise<ApiResponse> => ({ ok: true, data: HOMES })),
    deep: vi.fn(async (pk: string): Promise<ApiResponse<Family>> => ({
      ok: true,
      data: familyOf(pk),
    })),
    scenes: vi.fn(
      async (): Promise<{ ok: true; data: typeof SCENES } | { ok: false; status: number }> => ({
        ok: true,
        data: SCENES,
      }),
    ),
    legacy: vi.fn(async () => [{ sourceKey: 'ip-camera3', id: '3', name: 'Door' }]),
    save: vi.fn(async (..._saved: unknown[]) => {}),
  };
  const onSaved = vi.fn();
  const editor = createPanelAccessDraft({
    runtime,
    save: service.save,
    home,
    homes: {
      getFamilyList: () => service.list(),
      getFamilyDeep: (pk) => service.deep(String(pk)),
    },
    readScenes: () => service.scenes(),
    cameras: { legacy: () => service.legacy() },
    onSaved,
  });
  return { home, runtime, service, editor, onSaved, close: editor.start() };
}

let open = openEditor();
const state = () => open.editor.getSnapshot();
const settled = () => vi.waitFor(() => expect(state().legacy.state).toBe('ready'));
beforeEach(async () => {
  open = openEditor();
  await settled();
});

describe('the draft of the access rules', () => {
  it('reads the homes, and then what the configured one has', () => {
    expect(state()).toMatchObject({
      dirty: false,
      homes: { data: HOMES },
      inspectedHomeID: '1',
      family: { data: { zones: ROOMS } },
      scenes: { data: SCENES },
    });
  });

  it('tells the wall what it read of the home there, and nothing of another one', async () => {
    const { home, editor } = open;
    await editor.inspectHome(2);
    expect(home.getSnapshot().family).toMatchObject({ pk: 1, zones: ROOMS });
  });

  it('is unsaved as long as its text differs, order included', () => {
    const { editor } = open;
    editor.toggleHome(9);
    expect(state().dirty).toBe(true);
    editor.toggleHome('9');
    expect(state().dirty).toBe(false);
    editor.toggleHome(2);
    editor.toggleHome(2);
    expect([state().draft.homeIDs, state().dirty]).toEqual([['1', '9', '2'], true]);
  });

  it('begins the rules of a home with its first change', async () => {
    const { editor, service } = open;
    editor.patchRule({ roomMode: 'selected' });
    editor.toggleRule('roomIDs', 10);
    await editor.inspectHome(2);
    editor.toggleRule('sceneIDs', 6);
    editor.setFeature('voice', false);
    const all = { roomMode: 'all', roomIDs: [], sceneMode: 'all', sceneIDs: [] };
    const draft = {
      ...rules,
      homeRules: {
        1: { ...all, roomMode: 'selected', roomIDs: ['10'] },
        2: { ...all, sceneIDs: ['6'] },
      },
      features: { ...rules.features, voice: false },
    };
    expect(state().draft).toEqual(draft);
    await editor.save();
    expect(service.save).toHaveBeenCalledExactlyOnceWith(draft, [], undefined);
  });

  it('starts from what allows everything when no rules can be read, and can be saved as it is', () => {
    expect(state().canSave).toBe(false);
    open = openEditor({ config: null });
    expect(state()).toMatchObject({ draft: defaultPolicy(), dirty: false, canSave: true });
  });

  it('takes the news of the home that was chosen last', async () => {
    const { editor, service } = open;
    let answerVilla = (_: ApiResponse<Family>) => {};
    service.deep.mockImplementationOnce(() => new Promise((resolve) => (answerVilla = resolve)));
    const villa = editor.inspectHome(2);
    await editor.inspectHome(1);
    answerVilla({ ok: true, data: familyOf('2') });
    await villa;
    expect(state()).toMatchObject({ inspectedHomeID: '1', family: { data: { pk: 1 } } });
  });

  it('keeps the rooms when only the scenes cannot be read', async () => {
    const { editor, service } = open;
    service.scenes.mockResolvedValueOnce({ ok: false, status: 403 });
    await editor.retryHome();
    expect(state()).toMatchObject({ family: { state: 'ready' }, scenes: { state: 'permission' } });
    service.deep.mockResolvedValueOnce(offline);
    await editor.retryHome();
    expect(state()).toMatchObject({ family: { state: 'error' }, scenes: { state: 'idle' } });
  });

  it.each<[string, () => void]>([
    ['a lock', () => open.runtime.lock()],
    ['another policy', () => open.runtime.publish({ policyGeneration: 1 })],
    ['its end', () => open.close()],
  ])('takes neither an edit nor an answer after %s', async (_, end) => {
    const { editor, service } = open;
    let answer = (_answer: { ok: false; status: number }) => {};
    service.scenes.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)));
    const reading = editor.retryHome();
    await vi.waitFor(() => expect(service.scenes).toHaveBeenCalledTimes(2));
    end();
    const before = state();
    answer({ ok: false, status: 500 });
    editor.toggleHome(1);
    await Promise.all([reading, editor.save(), editor.loadHomes()]);
    expect(state()).toBe(before);
    expect(service.save).not.toHaveBeenCalled();
  });
});

describe('saving the access rules', () => {
  it('reports its success although the new rules have closed the editor', async () => {
    const { editor, service, runtime, onSaved, close } = open;
    editor.setFeature('music', false);
    service.save.mockImplementationOnce(async () => {
      runtime.publish({ policyGeneration: 1 });
      close();
    });
    await editor.save();
    expect(onSaved).toHaveBeenCalledTimes(1);
    editor.setFeature('music', true);
    expect(state().draft.features.music).toBe(false);
  });

  it('reports nothing to whoever was locked out meanwhile', async () => {
    const { editor, service, runtime, onSaved } = open;
    editor.setFeature('music', false);
    service.save.mockImplementationOnce(async () => runtime.lock());
    await editor.save();
    expect(onSaved).not.toHaveBeenCalled();
  });

  it('leaves the choice of the home to the panel when the rules exclude the present one', async () => {
    open.editor.toggleHome(1);
    await open.editor.save();
    expect(open.service.save.mock.calls[0]?.[0]).toMatchObject({ homeID: null });
  });

  it.each([
    ['CAMERA_MIGRATION', 'migrationError'],
    ['PANEL_POLICY_DENIED', 'denied'],
    ['PANEL_SCOPE', 'unavailable'],
    ['PANEL_UNREACHABLE', 'noConnection'],
    ['disk full', 'storageError'],
  ])('keeps the draft after %s, and goes on with what it interrupted', async (code, text) => {
    const { editor, service } = open;
    editor.toggleHome(9);
    service.list.mockReturnValueOnce(new Promise(() => {}));
    void editor.loadHomes();
    service.save.mockRejectedValueOnce(new Error(code));
    await editor.save();
    expect(state()).toMatchObject({ saveError: text, pending: false, dirty: true });
    await vi.waitFor(() => expect(state()).toMatchObject({ homes: { data: HOMES } }));
  });

  it('imports the chosen cameras into the home that is shown, once it is read', async () => {
    const { editor, service } = open;
    editor.toggleLegacy('ip-camera3');
    expect(state().dirty).toBe(true);
    service.deep.mockReturnValueOnce(new Promise(() => {}));
    void editor.inspectHome(1);
    await editor.save();
    expect(state().saveError).toBe('chooseHome');
    await editor.inspectHome(1);
    await editor.save();
    expect(service.save).toHaveBeenCalledExactlyOnceWith(rules, ['ip-camera3'], '1');
    await editor.inspectHome(2);
    expect(state().legacyKeys).toEqual([]);
  });
});
