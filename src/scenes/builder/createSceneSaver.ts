import { describeFailure } from '../../core/api/apiBinding';
import type { sceneApi } from '../../core/api/endpoints/sceneApi';
import type { ApiFailure, ApiResponse } from '../../core/api/response';
import { tellNotDone } from '../../core/api/write';
import type { LiveHome } from '../../core/family/liveHome';
import { isPlainRecord, sameID } from '../../core/model/records';
import type { Family, ResourceId } from '../../core/model/types';
import { createStore } from '../../core/shapes/store';
import { i18n } from '../../i18n/i18n';
import { isStateActive, readScene, type Scene } from '../model/scene';
import { channelsOfDraft, fromScene, type SceneDraft } from '../model/sceneDraft';
import { validate } from '../model/sceneIssues';
import { isStoredAs, toCreatePayload, toUpdatePayload } from '../model/sceneRequests';
import { findSceneTargets, type SceneTargets } from '../model/sceneTargets';
import { findScene } from '../findScene';
import type { scenePresentationStore } from '../scenePresentationStore';
import type { sceneRecords } from '../sceneRecords';
import type { SceneEditor } from './createSceneEditor';
import {
  type PartialSave,
  runSceneSaveLifecycle,
  type SavePhase,
  type SceneSaveOutcome,
} from './saveScene';

export interface SavingState {
  /** What runs; null while nothing does. */
  readonly phase: SavePhase | null;
  /** The service has the scene, and not all that belongs to it. */
  readonly outcome: PartialSave | null;
  /** Why nothing was saved, in words. */
  readonly error: string | null;
  /** Somebody else's version, which a save would undo. */
  readonly rival: Rival | null;
}

interface Rival {
  readonly scene: Scene;
  /** What was entered here, while the other version is looked at. */
  readonly mine: SceneDraft | null;
}

/** Somebody else changed what was changed here. */
interface Rivalled {
  status: 'rivalled';
  scene: Scene;
}

interface Settings {
  editor: SceneEditor;
  familyPK: ResourceId;
  home: Pick<LiveHome, 'getSnapshot' | 'confirmed' | 'doubt'>;
  api: Pick<typeof sceneApi, 'getSceneList' | 'createScene' | 'updateScene' | 'toggleScene'>;
  records: Pick<typeof sceneRecords, 'get' | 'take'>;
  presentations: Pick<typeof scenePresentationStore, 'replace'>;
}

const IDLE: SavingState = { phase: null, outcome: null, error: null, rival: null };
const refused = (status: number, error?: string): ApiFailure => ({
  ok: false,
  status,
  problem: 'CLIENT_ERROR',
  data: { error },
});
const refuse = (status: number, error?: string): SceneSaveOutcome => ({
  status: 'failed',
  response: refused(status, error),
});

/** Whether the scene runs by itself now; null for a service that does not say so. */
const toldActive = ({ data }: ApiResponse): boolean | null =>
  isPlainRecord(data) && 'state' in data ? isStateActive(data.state) : null;

/** Saves what is in the editor, and goes on where a save stopped halfway. */
export function createSceneSaver(settings: Settings) {
  const { editor, familyPK, home, api, records, presentations } = settings;
  const store = createStore(IDLE);
  let shown = new AbortController();
  /** Tells a new scene by its content when nobody knows whether the service has it. */
  let unanswered: ((scene: Scene) => boolean) | null = null;
  /** What the automatic run shall be in the end: until then the editor shows what it is. */
  let wantsActive = true;
  /** What the last save was about: its error says nothing of what is entered later. */
  let tried: SceneDraft | null = null;

  function forgetError(): void {
    const state = store.getSnapshot();
    if (state.error && editor.getSnapshot().draft !== tried)
      store.publish({ ...state, error: null });
  }

  /** The home of the scene, while it is on the screen and the person may change it. */
  const editableHome = (): Family | null => {
    const { family } = home.getSnapshot();
    return sameID(family?.pk, familyPK) && family?.permission?.edit === true ? family : null;
  };

  /** Takes the scene as the service has it: cards show it, and the next save changes it. */
  function learn(told: Scene): void {
    editor.takeStored(told);
    records.take([told]);
  }

  function note(response: ApiResponse): ApiResponse {
    const told = response.ok ? readScene(response.data) : null;
    if (told) learn(told);
    return response;
  }

  const find = (isWanted: (scene: Scene) => boolean) =>
    findScene((page) => api.getSceneList(familyPK, page), isWanted);

  /** Learns what the service has by now. Null when the scene may be sent. */
  async function catchUp(): Promise<SceneSaveOutcome | Rivalled | null> {
    const { scene } = editor.getSnapshot();
    const isOwn = scene ? ({ pk }: Scene) => sameID(pk, scene.pk) : unanswered;
    const found = isOwn && (await find(isOwn));
    // A list that makes no sense must not keep anybody from saving.
    const isUnread = found && !found.ok && found.problem !== 'INVALID_RESPONSE';
    if (isUnread) return { status: 'failed', response: found };
    const now = found?.ok ? found.data : null;
    unanswered = null;
    if (!now || editor.follow(now)) return null;
    return { status: 'rivalled', scene: now };
  }

  /** A reply can get lost after the service took the scene: the list of scenes tells. */
  async function sendScene(draft: SceneDraft, targets: SceneTargets): Promise<ApiResponse> {
    const { scene } = editor.getSnapshot();
    const isSent = (it: Scene) =>
      (scene ? sameID(it.pk, scene.pk) : !records.get(it.pk)) && isStoredAs(it, draft, targets);
    const reply = await (scene
      ? api.updateScene(scene.pk, toUpdatePayload(draft, scene, targets))
      : api.createScene(toCreatePayload(draft, familyPK, targets)));
    if (reply.ok || reply.cancelled) return note(reply);
    const found = await find(isSent);
    if (!found.ok && !scene) unanswered = isSent;
    if (!found.ok || !found.data) {
      if (shown.signal.aborted) {
        tellNotDone({ action: i18n.t('sceneBuilder.save'), name: draft.name }, reply);
      }
      // Somebody may have deleted a device of the scene: the home as it is now tells which one.
      if (reply.status === 400) home.doubt();
      if (!scene || !found.ok || reply.status !== 404) return reply;
      editor.forgetStored();
      return refused(404, i18n.t('sceneBuilder.deletedMeanwhile'));
    }
    learn(found.data);
    const { pk, isActive } = found.data;
    return { ok: true, data: { pk, state: isActive ? 1 : 2 } };
  }

  async function run(
    { recovery }: { recovery: PartialSave['recovery'] },
    signal: AbortSignal,
  ): Promise<SceneSaveOutcome | Rivalled> {
    // While the home is read, its rights and devices may be about to change.
    const isKnown = await home.confirmed(signal);
    if (signal.aborted) return { status: 'cancelled' };
    if (!isKnown && home.getSnapshot().family) return refuse(403, i18n.t('error.homeUnread'));
    const hindrance = editableHome() && !recovery ? await catchUp() : null;
    if (hindrance) return hindrance;
    const family = editableHome();
    if (!family) return refuse(403);
    const { draft, saved, scene } = editor.getSnapshot();
    if (!recovery) wantsActive = draft.active;
    const targets = findSceneTargets(family, channelsOfDraft(draft));
    // Time may have passed, or a device left the home, since the screen was drawn.
    const [issue] = recovery ? [] : validate(draft, targets, saved);
    if (issue) return refuse(400, issue);
    return runSceneSaveLifecycle({
      recovery,
      existingScenePk: scene?.pk ?? null,
      needsActivation: (reply) =>
        draft.active !== (toldActive(reply) ?? (scene ? saved.active : true)),
      needsPresentation: scene !== null || draft.actions.some(({ presentation }) => presentation),
      saveCloud: () => sendScene(draft, targets),
      toggleScene: async (pk) => note(await api.toggleScene(pk, wantsActive)),
      persistPresentation: (pk) => presentations.replace(pk, draft.actions),
      isCurrent: () => !signal.aborted && sameID(home.getSnapshot().family?.pk, familyPK),
      onPhase: (phase) => store.publish({ ...IDLE, phase }),
    });
  }

  /** True once everything is saved. */
  async function save(): Promise<boolean> {
    const { phase, outcome } = store.getSnapshot();
    if (phase) return false;
    const { signal } = shown;
    store.publish({ ...IDLE, phase: 'cloud' });
    const result = await run({ recovery: outcome?.recovery ?? null }, signal);
    if (signal.aborted) return false;
    tried = editor.getSnapshot().draft;
    if (result.status === 'success' || result.status === 'partial') editor.markSaved();
    store.publish({
      phase: null,
      // After half a save only the missing steps are done: a scene that the service has is not made twice.
      outcome: result.status === 'partial' ? result : result.status === 'success' ? null : outcome,
      error: result.status === 'failed' ? describeFailure(result.response).data.error : null,
      rival: result.status === 'rivalled' ? { scene: result.scene, mine: null } : null,
    });
    return result.status === 'success';
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    /** Called while the screen is there. Returns the function that ends it; requests on their way go on. */
    start(): () => void {
      shown = new AbortController();
      const { signal } = shown;
      const unfollow = editor.subscribe(forgetError);
      return () => {
        unfollow();
        if (shown.signal === signal) shown.abort();
      };
    },

    save,

    /** Puts what was entered here over the other version. */
    saveOver(this: void): Promise<boolean> {
      const { rival } = store.getSnapshot();
      if (rival) editor.takeStored(rival.scene);
      return save();
    },

    /** Shows the other version, or again what was entered here. */
    compare(this: void): void {
      const { rival } = store.getSnapshot();
      if (!rival) return;
      const { draft } = editor.getSnapshot();
      editor.show(rival.mine ?? fromScene(rival.scene));
      store.publish({ ...IDLE, rival: { ...rival, mine: rival.mine ? null : draft } });
    },

    /** Gives up what was entered here. */
    keepOther(this: void): void {
      const { rival } = store.getSnapshot();
      if (!rival?.mine) return;
      learn(rival.scene);
      editor.markSaved();
      store.publish(IDLE);
    },
  };
}
