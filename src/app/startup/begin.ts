import { buildConfig } from '../../core/config/buildConfig';
import { panelRuntime } from '../../core/panel/panelRuntime';
import { keepHome } from './keptHome';
import { startup } from './startup';

// Before anything else: the rules of the panel edition read it from the first request on.
panelRuntime.publish({ enabled: buildConfig.extra.panel === true });

let end: (() => void) | null = null;

function begin(): () => void {
  const detach = startup.attach();
  const stopKeeping = keepHome();
  void startup.startAsync();
  return () => {
    detach();
    stopKeeping();
  };
}

/** Starts unless that was done already. Answers the function that ends it. */
export function beginStart(): () => void {
  end ??= begin();
  return () => {
    end?.();
    end = null;
  };
}

// The service and the storage answer while the code of the screens is still being read.
beginStart();
