import { useEffect, useState } from 'react';
import { familyApi } from '../../../core/api/endpoints/familyApi';
import { sceneApi } from '../../../core/api/endpoints/sceneApi';
import { liveHome } from '../../../core/family/liveHome';
import { panelRuntime } from '../../../core/panel/panelRuntime';
import { useStore } from '../../../core/shapes/useStore';
import { panelCameraRepository } from '../../../media/cameras/panelCameraRepository';
import { readHomeScenes } from '../../policy/readHomeScenes';
import type { Columns } from '../columns';
import { usePanel } from '../usePanel';
import {
  createPanelAccessDraft,
  type PanelAccessDraft,
  type PanelAccessState,
} from './createPanelAccessDraft';

export interface AccessTabProps {
  access: PanelAccessDraft;
  state: PanelAccessState;
  columns: Columns;
}

export function usePanelAccessDraft({ onSaved }: { onSaved: () => void }) {
  const panel = usePanel();
  const [access] = useState(() =>
    createPanelAccessDraft({
      runtime: panelRuntime,
      save: (...rules) => panel.save(...rules),
      home: liveHome,
      homes: familyApi,
      readScenes: (...home) => readHomeScenes(sceneApi, ...home),
      cameras: panelCameraRepository,
      onSaved,
    }),
  );
  useEffect(() => access.start(), [access]);
  return { access, state: useStore(access) };
}
