import { buildConfig } from '../../core/config/buildConfig';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { createShared } from '../../core/shapes/shared';
import { keepHome } from './keptHome';
import { startup } from './startup';

// Before anything else: the rules of the panel edition read it from the first request on.
panelRuntime.publish({ enabled: buildConfig.extra.panel === true });

const hold = createShared(() => {
  const detach = startup.attach();
  const stopKeeping = keepHome();
  void startup.startAsync();
  return () => {
    detach();
    stopKeeping();
  };
});

// The service and the storage answer while the code of the screens is still being read.
let endEarlyStart: (() => void) | null = hold();

/** Starts unless that was done already. Answers the function that ends it, once no other screen needs it. */
export function beginStart(): () => void {
  const end = hold();
  endEarlyStart?.();
  endEarlyStart = null;
  return end;
}
