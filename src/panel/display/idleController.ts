import type { PanelIdleController } from '../../core/panel/panelContexts';
import { keepSame } from '../../core/shapes/keepSame';
import { createStore } from '../../core/shapes/store';

export interface IdleSettings {
  enabled: boolean;
  /** Whether the app is in front. */
  active: boolean;
  owner: string | null;
  /** Milliseconds without a touch. What is no such time leaves the present one. */
  timeoutMs: number;
}

export interface ConfigurableIdleController extends PanelIdleController {
  /** Any change wakes the panel, and the idle time starts anew. */
  configure(settings: IdleSettings): void;
}

export function createPanelIdleController(): ConfigurableIdleController {
  const store = createStore<{ owner: string | null; sleeping: boolean }>({
    owner: null,
    sleeping: false,
  });
  const blocks = new Set<{ reason: string; giveWay?: () => void }>();
  /** The idle time has passed, and what was left open is on its way out. */
  let isDue = false;
  let settings: IdleSettings = { enabled: false, active: true, owner: null, timeoutMs: 300_000 };
  let timer: ReturnType<typeof setTimeout> | undefined;

  function show(sleeping: boolean): void {
    const held = store.getSnapshot();
    const next = keepSame(held, { owner: settings.owner, sleeping });
    if (next !== held) store.publish(next);
  }

  function wake(): void {
    show(false);
    clearTimeout(timer);
    isDue = false;
    const isHeld = [...blocks].some(({ giveWay }) => !giveWay);
    if (!settings.enabled || !settings.active || isHeld) return;
    timer = setTimeout(fallAsleep, settings.timeoutMs);
  }

  function fallAsleep(): void {
    isDue = blocks.size > 0;
    if (!isDue) show(true);
    // What was opened last lies on top.
    [...blocks].reverse().forEach(({ giveWay }) => giveWay?.());
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    interact: wake,
    configure(wanted) {
      const isTime = Number.isFinite(wanted.timeoutMs) && wanted.timeoutMs > 0;
      const timeoutMs = isTime ? wanted.timeoutMs : settings.timeoutMs;
      const next = keepSame(settings, { ...wanted, timeoutMs });
      if (next === settings) return;
      settings = next;
      wake();
    },
    acquireBlock(reason = 'activity', giveWay) {
      const block = { reason, giveWay };
      blocks.add(block);
      wake();
      return () => {
        if (!blocks.delete(block)) return;
        if (!isDue) wake();
        else if (blocks.size === 0) fallAsleep();
      };
    },
  };
}
