import type { ApiFailure, ApiResponse } from '../../core/api/response';
import { isPlainRecord, isResourceID } from '../../core/model/records';
import type { ResourceId } from '../../core/model/types';
import type { PlainTextKey } from '../../i18n/i18n';

/** Saving takes up to three steps, in this order, and each can fail. */
export type SavePhase = 'cloud' | LaterPhase;
type LaterPhase = 'activation' | 'presentation';

/** The service has the scene; these steps are left. */
export interface SceneRecovery {
  readonly scenePk: ResourceId;
  readonly pendingPhases: readonly LaterPhase[];
}

export type PartialSave =
  | { status: 'partial'; phase: LaterPhase; recovery: SceneRecovery }
  /** The service did not name the new scene: nobody knows where the other steps belong. */
  | { status: 'partial'; phase: 'identity'; recovery: null };

export type SceneSaveOutcome =
  | { status: 'success' }
  /** As far as the service has answered, nothing was saved. */
  | { status: 'failed'; response: ApiFailure }
  /** The service has the scene, and something else is missing. */
  | PartialSave
  /** Nobody waits for it any more. */
  | { status: 'cancelled' };

export interface SceneSave {
  /** Goes on where an earlier one stopped, and never creates the scene again. */
  recovery: SceneRecovery | null;
  /** Null for a new scene. */
  existingScenePk: ResourceId | null;
  /** Asked with the reply to the first step, which may have switched the automatic run already. */
  needsActivation: (reply: ApiResponse) => boolean;
  needsPresentation: boolean;
  saveCloud: () => Promise<ApiResponse>;
  toggleScene: (scenePk: ResourceId) => Promise<ApiResponse>;
  persistPresentation: (scenePk: ResourceId) => Promise<void>;
  isCurrent: () => boolean;
  onPhase: (phase: SavePhase) => void;
}

export async function runSceneSaveLifecycle(save: SceneSave): Promise<SceneSaveOutcome> {
  const { isCurrent, onPhase } = save;
  let { recovery } = save;
  if (!recovery) {
    onPhase('cloud');
    const response = await save.saveCloud();
    if (!isCurrent() || response.cancelled) return { status: 'cancelled' };
    if (!response.ok) return { status: 'failed', response };
    const pendingPhases: LaterPhase[] = [];
    if (save.needsActivation(response)) pendingPhases.push('activation');
    if (save.needsPresentation) pendingPhases.push('presentation');
    if (pendingPhases.length === 0) return { status: 'success' };
    const scenePk = save.existingScenePk ?? scenePkFromResponse(response.data);
    if (scenePk === null) return { status: 'partial', phase: 'identity', recovery: null };
    recovery = { scenePk, pendingPhases };
  }
  const { scenePk, pendingPhases } = recovery;
  for (const [at, phase] of pendingPhases.entries()) {
    onPhase(phase);
    const isDone = await (phase === 'activation' ? activate(save, scenePk) : keep(save, scenePk));
    if (!isCurrent()) return { status: 'cancelled' };
    const left = { scenePk, pendingPhases: pendingPhases.slice(at) };
    if (!isDone) return { status: 'partial', phase, recovery: left };
  }
  return { status: 'success' };
}

const activate = async ({ toggleScene }: SceneSave, scenePk: ResourceId) =>
  (await toggleScene(scenePk)).ok;

async function keep({ persistPresentation }: SceneSave, scenePk: ResourceId): Promise<boolean> {
  try {
    await persistPresentation(scenePk);
    return true;
  } catch (error) {
    console.error('The looks of the datapoints in a scene could not be stored', error);
    return false;
  }
}

/** Services differ in how they wrap the new scene. */
export function scenePkFromResponse(data: unknown): ResourceId | null {
  if (!isPlainRecord(data)) return null;
  const { pk, id, scene, data: inner } = data;
  const wrapped = [scene, inner].map((record) => isPlainRecord(record) && record.pk);
  return [pk, id, ...wrapped].find(isResourceID) ?? null;
}

export const PHASE_TEXTS: Readonly<Record<SavePhase, PlainTextKey>> = {
  cloud: 'sceneBuilder.savePhaseCloud',
  activation: 'sceneBuilder.savePhaseActivation',
  presentation: 'sceneBuilder.savePhasePresentation',
};

interface OutcomeTexts {
  title: PlainTextKey;
  message: PlainTextKey;
}

export const OUTCOME_TEXTS: Readonly<Record<PartialSave['phase'], OutcomeTexts>> = {
  activation: {
    title: 'sceneBuilder.activationSaveFailedTitle',
    message: 'sceneBuilder.activationSaveFailedMessage',
  },
  presentation: {
    title: 'sceneBuilder.presentationSaveFailedTitle',
    message: 'sceneBuilder.presentationSaveFailedMessage',
  },
  identity: {
    title: 'sceneBuilder.saveResponseIncompleteTitle',
    message: 'sceneBuilder.saveResponseIncompleteMessage',
  },
};
