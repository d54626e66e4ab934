import { reloadApp } from '../platform/reload';
import { panelRuntime } from './panel/panelRuntime';
import { createSingleFlight } from './shapes/queue';

export type RestartReason =
  'language-change' | 'panel-manual' | 'websocket-refresh' | 'velinq-restart';

export function createAppRestarter(reload: (reason: RestartReason) => Promise<void>) {
  const restart = createSingleFlight<void>();
  return (reason: RestartReason = 'velinq-restart'): Promise<void> =>
    restart.run(async () => {
      // The caller finishes what it is doing before the app goes away under it.
      await new Promise((resolve) => setTimeout(resolve, 0));
      await reload(reason);
    });
}

const restart = createAppRestarter(reloadApp);

/** On a wall panel, people's own reasons need the administrator; a refusal is thrown. */
export function restartApp(reason?: RestartReason): Promise<void> {
  if (reason === 'panel-manual' || reason === 'language-change') panelRuntime.assertAdmin();
  return restart(reason);
}
