import { useEffect, useState } from 'react';
import { useStore } from '../../core/shapes/useStore';
import * as appState from '../../platform/appState';
import { onBackPress } from '../../platform/backButton';
import * as keyboard from '../../platform/keyboard';
import { createPanelIdleController, type IdleSettings } from './idleController';

/** The idle controller of a panel, which follows the app, its keyboard and the back button. */
export function usePanelIdle({ enabled, owner, timeoutMs }: Omit<IdleSettings, 'active'>) {
  const [controller] = useState(createPanelIdleController);
  const isAsleep = useStore(controller, (state) => state.sleeping && state.owner === owner);
  const sleeping = enabled && isAsleep;

  useEffect(() => {
    const follow = () =>
      controller.configure({ enabled, active: appState.isAppInFront(), owner, timeoutMs });
    follow();
    return appState.subscribe(follow);
  }, [controller, enabled, owner, timeoutMs]);
  useEffect(
    () => () => controller.configure({ enabled: false, active: false, owner: null, timeoutMs: 0 }),
    [controller],
  );

  useEffect(() => {
    if (!enabled) return undefined;
    let release: (() => void) | undefined;
    const follow = (isOpen: boolean) => {
      if (isOpen) release ??= controller.acquireBlock('keyboard');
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
  }, [controller, enabled]);

  // The latest listener is asked first, and screens below may have begun to listen: so anew at each sleep.
  useEffect(() => {
    if (!sleeping) return undefined;
    return onBackPress(() => {
      controller.interact();
      return true;
    });
  }, [controller, sleeping]);

  return { controller, sleeping, onInteraction: () => controller.interact() };
}
