import { useEffect, useState } from 'react';
import type { Scene } from '../model/scene';
import { EMPTY_DRAFT, fromScene } from '../model/sceneDraft';
import { scenePresentationStore } from '../scenePresentationStore';
import { createSceneEditor, type SceneEditor } from './createSceneEditor';

/** Only what a gateway does has looks that are kept on this phone. */
const hasLooks = ({ actions }: Scene) => actions.some(({ data }) => 'datapoint_id' in data);

interface Opening {
  /** Null until everything that belongs to the scene is there. */
  editor: SceneEditor | null;
  failed: boolean;
  retry: () => void;
}

/** Opens a listed scene as it is now, or a new one for null. Later news of it change nothing that was entered. */
export function useSceneEditor(scene: Scene | null): Opening {
  const [editor, setEditor] = useState(() =>
    scene && hasLooks(scene)
      ? null
      : createSceneEditor(scene ? fromScene(scene) : EMPTY_DRAFT, scene),
  );
  const [attempt, setAttempt] = useState(0);
  const [failedAttempt, setFailedAttempt] = useState(-1);

  useEffect(() => {
    if (editor || !scene) return undefined;
    let isCurrent = true;
    scenePresentationStore.attach(scene.pk, fromScene(scene)).then(
      (draft) => isCurrent && setEditor(createSceneEditor(draft, scene)),
      () => isCurrent && setFailedAttempt(attempt),
    );
    return () => {
      isCurrent = false;
    };
  }, [editor, scene, attempt]);

  return { editor, failed: failedAttempt === attempt, retry: () => setAttempt(attempt + 1) };
}
