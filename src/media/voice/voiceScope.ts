import type { ResourceId } from '../../core/model/types';
import { featureAllowed, homeAccessible, homeAllowed } from '../../core/panel/policy';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { sameID } from '../../core/model/records';
import { sessionStore } from '../../core/session/sessionStore';
import type { Unsubscribe } from '../../core/shapes/store';
import * as appState from '../../platform/appState';

/** For whom the assistant works, and whether it may. */
export interface VoiceScope {
  readonly sessionGeneration: number;
  /** The same person, and on a wall panel the same policy. Once false, it stays so. */
  isSame: () => boolean;
  /** The app is in front; a wall panel is also awake, and allows the voice. */
  isOpen: () => boolean;
}

const isInBackground = () => appState.currentAppState() === 'background';

function panelAllows(homePK: ResourceId): boolean {
  const state = panelRuntime.getSnapshot();
  if (!state.enabled) return true;
  return (
    state.status === 'ready' &&
    state.foreground &&
    !state.sleeping &&
    state.voiceEntitled &&
    sameID(state.config?.homeID, homePK) &&
    featureAllowed(state.config, 'voice') &&
    homeAllowed(state.config, homePK) &&
    homeAccessible(state, homePK)
  );
}

export function captureVoiceScope(homePK: ResourceId): VoiceScope {
  const { generation } = sessionStore.getSnapshot();
  const owner = panelRuntime.capture();
  return {
    sessionGeneration: generation,
    isSame: () => sessionStore.isCurrent(generation) && panelRuntime.owns(owner),
    isOpen: () => !isInBackground() && panelAllows(homePK),
  };
}

/** Calls after everything that can close a scope or open it again. */
export function watchVoiceScope(listener: () => void): Unsubscribe {
  const ends = [
    appState.subscribe(listener),
    sessionStore.subscribe(listener),
    panelRuntime.subscribe(listener),
  ];
  return () => ends.forEach((end) => end());
}
