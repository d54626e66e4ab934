import type { ReactNode } from 'react';
import { PanelIdleContext } from '../../core/panel/panelContexts';
import { sessionStore } from '../../core/session/sessionStore';
import { useStore } from '../../core/shapes/useStore';
import { PanelSleepOverlay } from './PanelSleepOverlay';
import { PanelWakeLock } from './PanelWakeLock';
import { panelScreenSaverPreferences } from './screenSaverPreferences';
import { panelIdle, usePanelIdle } from './usePanelIdle';

/** Loads the idle time, which must be known before the display is first drawn. */
export const preparePanelDisplay = () => panelScreenSaverPreferences.load();

interface Props {
  /** False while nothing can be used yet, or something went wrong: that must stay in sight. */
  canSleep: boolean;
  children: ReactNode;
}

/** Keeps the screen of a wall panel on, and lets it sleep behind a clock while nobody is there. */
export function PanelDisplay({ canSleep, children }: Props) {
  const owner = useStore(sessionStore, ({ generation, status }) => `${generation}:${status}`);
  const minutes = useStore(panelScreenSaverPreferences, ({ timeoutMinutes }) => timeoutMinutes);
  const idle = usePanelIdle({ enabled: canSleep, owner, timeoutMs: minutes * 60_000 });
  return (
    <PanelIdleContext value={panelIdle}>
      <PanelWakeLock />
      <PanelSleepOverlay sleeping={idle.sleeping} onInteraction={idle.onInteraction}>
        {children}
      </PanelSleepOverlay>
    </PanelIdleContext>
  );
}
