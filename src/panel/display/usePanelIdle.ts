import { useEffect } from 'react';
import { createShared } from '../../core/shapes/shared';
import { useStore } from '../../core/shapes/useStore';
import * as appState from '../../platform/appState';
import * as keyboard from '../../platform/keyboard';
import { useBackPress } from '../../ui/surface/useBackPress';
import { createPanelIdleController, type IdleSettings } from './idleController';

export const panelIdle = createPanelIdleController();

/** The panel's idle time runs as long as a screen needs it: Android may make the screen anew. */
const holdIdleTime = createShared(
  () => () => panelIdle.configure({ enabled: false, active: false, owner: null, timeoutMs: 0 }),
);

/** Lets the panel's idle controller follow the app, its keyboard and the back button. */
export function usePanelIdle({ enabled, owner, timeoutMs }: Omit<IdleSettings, 'active'>) {
  const isAsleep = useStore(panelIdle, (state) => state.sleeping && state.owner === owner);
  const sleeping = enabled && isAsleep;

  useEffect(() => {
    const follow = () =>
      panelIdle.configure({ enabled, active: appState.isAppInFront(), owner, timeoutMs });
    follow();
    return appState.subscribe(follow);
  }, [enabled, owner, timeoutMs]);
  useEffect(holdIdleTime, []);

  useEffect(() => {
    if (!enabled) return undefined;
    let release: (() => void) | undefined;
    const follow = (isOpen: boolean) => {
      if (isOpen) release ??= panelIdle.acquireBlock('keyboard');
      else {
        release?.();
        release = undefined;
      }
    };
    follow(keyboard.isKeyboardOpen());
    const stop = keyboard.subscribe(follow);
    return () => {
      stop();
      follow(false);
    };
  }, [enabled]);

  // The latest listener is asked first, and screens below may have begun to listen: so anew at each sleep.
  useBackPress(sleeping ? () => panelIdle.interact() : undefined);

  return { sleeping, onInteraction: () => panelIdle.interact() };
}
