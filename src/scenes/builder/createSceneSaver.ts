import { describeFailure } from '../../core/api/apiBinding';
import type { sceneApi } from '../../core/api/endpoints/sceneApi';
import type { ApiResponse } from '../../core/api/response';
import type { LiveHome } from '../../core/family/liveHome';
import { isPlainRecord, sameID } from '../../core/model/records';
import type { Family, ResourceId } from '../../core/model/types';
import { createStore } from '../../core/shapes/store';
import { isStateActive, readScene } from '../model/scene';
import { channelsOfDraft } from '../model/sceneDraft';
import { validate } from '../model/sceneIssues';
import { toCreatePayload, toUpdatePayload } from '../model/sceneRequests';
import { findSceneTargets } from '../model/sceneTargets';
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
}

interface Settings {
  editor: SceneEditor;
  familyPK: ResourceId;
  home: Pick<LiveHome, 'getSnapshot' | 'confirmed'>;
  api: Pick<typeof sceneApi, 'createScene' | 'updateScene' | 'toggleScene'>;
  records: Pick<typeof sceneRecords, 'take' | 'setActive'>;
  presentations: Pick<typeof scenePresentationStore, 'replace'>;
}

const IDLE: SavingState = { phase: null, outcome: null, error: null };
const refuse = (status: number, error?: string): SceneSaveOutcome => ({
  status: 'failed',
  response: { ok: false, status, problem: 'CLIENT_ERROR', data: { error } },
});

/** Whether the scene runs by itself now; null for a service that does not say so. */
const toldActive = ({ data }: ApiResponse): boolean | null =>
  isPlainRecord(data) && 'state' in data ? isStateActive(data.state) : null;

/** Saves what is in the editor, and goes on where a save stopped halfway. */
export function createSceneSaver(settings: Settings) {
  const { editor, familyPK, home, api, records, presentations } = settings;
  const store = createStore(IDLE);
  let shown = new AbortController();
  /** What the automatic run shall be in the end: until then the editor shows what it is. */
  let wantsActive = true;

  /** Only while its home is on the screen, and the person may change it. */
  const editableHome = (): Family | null => {
    const { family } = home.getSnapshot();
    return sameID(family?.pk, familyPK) && family?.permission?.edit === true ? family : null;
  };

  /** Cards show at once what the service has, and another save changes it. */
  function note(response: ApiResponse): ApiResponse {
    const told = response.ok ? readScene(response.data) : null;
    if (told) {
      editor.takeStored(told);
      records.take([told]);
    }
    return response;
  }

  async function run({ recovery }: { recovery: PartialSave['recovery'] }, signal: AbortSignal) {
    // What is known of rights and devices may be about to change.
    if (!(await home.confirmed(signal)) && signal.aborted) return { status: 'cancelled' } as const;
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
      saveCloud: async () =>
        note(
          await (scene
            ? api.updateScene(scene.pk, toUpdatePayload(draft, scene, targets))
            : api.createScene(toCreatePayload(draft, familyPK, targets))),
        ),
      toggleScene: async (pk) => note(await api.toggleScene(pk, wantsActive)),
      persistPresentation: (pk) => presentations.replace(pk, draft.actions),
      isCurrent: () => !signal.aborted && sameID(home.getSnapshot().family?.pk, familyPK),
      onPhase: (phase) => store.publish({ ...IDLE, phase }),
    });
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,

    /** Called while the screen is there; what it returns ends that, and any save with it. */
    start(): () => void {
      shown = new AbortController();
      const { signal } = shown;
      return () => shown.signal === signal && shown.abort();
    },

    /** True once everything is saved. */
    async save(): Promise<boolean> {
      const { phase, outcome } = store.getSnapshot();
      if (phase) return false;
      const { signal } = shown;
      store.publish({ ...IDLE, phase: 'cloud' });
      const result = await run({ recovery: outcome?.recovery ?? null }, signal);
      if (signal.aborted) return false;
      if (result.status === 'success' || result.status === 'partial') editor.markSaved();
      store.publish({
        phase: null,
        // What is left stays so until it is done: a scene that the service has is never made again.
        outcome:
          result.status === 'partial' ? result : result.status === 'success' ? null : outcome,
        error: result.status === 'failed' ? describeFailure(result.response).data.error : null,
      });
      return result.status === 'success';
    },
  };
}
