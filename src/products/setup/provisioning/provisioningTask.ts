import { createStore, type ReadableStore } from '../../../core/shapes/store';
import { currentAppState, subscribe as subscribeToApp } from '../../../platform/appState';
import { subscribe as subscribeToNetwork } from '../../../platform/network';
import {
  isProvisioningAppActive,
  isProvisioningNetworkAvailable,
  type ProvisioningNetworkMode,
} from './availability';
import { createProvisioningRuntime, type ProvisioningRuntime } from './provisioningRuntime';
import {
  createProvisioningState,
  PROVISIONING_ERROR,
  type ProvisioningError,
  type ProvisioningPhase,
  type ProvisioningState,
} from './provisioningState';

/** Does a step's work and publishes its outcome itself. */
export type ProvisioningTask = (runtime: ProvisioningRuntime) => Promise<void>;

export interface RunSettings {
  enabled: boolean;
  initialPhase: ProvisioningPhase;
  networkMode: ProvisioningNetworkMode;
}

export interface TaskRunner extends ReadableStore<ProvisioningState> {
  /** The next run does this. */
  configure: (task: ProvisioningTask) => void;
  /** Begins a run in place of the last one. What it returns ends it. */
  start: (settings: RunSettings) => () => void;
  /** The same from the beginning. */
  restart: () => void;
  cancel: (errorCode?: ProvisioningError) => void;
}

/** Gives each run of a step's task a runtime of its own, so that nothing late reaches the screen. */
export function createTaskRunner(initialPhase: ProvisioningPhase): TaskRunner {
  const store = createStore(createProvisioningState(initialPhase));
  let doTask: ProvisioningTask = async () => undefined;
  let settings: RunSettings | null = null;
  let runtime: ProvisioningRuntime | null = null;
  let unsubscribe = () => {};

  function stop(): void {
    unsubscribe();
    runtime?.dispose();
    runtime = null;
  }

  function begin({ enabled, initialPhase: phase, networkMode }: RunSettings): void {
    stop();
    if (!enabled) return store.publish(createProvisioningState(phase));
    const run = createProvisioningRuntime({ onState: store.publish });
    runtime = run;
    run.transition(phase);
    const followApp = (state: string) =>
      run.setAvailability({ appIsActive: isProvisioningAppActive(state) });
    followApp(currentAppState());
    const ends = [
      subscribeToApp(followApp),
      subscribeToNetwork((network) =>
        run.setAvailability({
          networkIsAvailable: isProvisioningNetworkAvailable(network, networkMode),
        }),
      ),
    ];
    unsubscribe = () => ends.forEach((end) => end());
    void Promise.resolve()
      .then(() => (run.isCurrent() ? doTask(run) : undefined))
      .catch((exception: unknown) => run.fail(PROVISIONING_ERROR.CLIENT, { exception }));
  }

  return {
    getSnapshot: store.getSnapshot,
    subscribe: store.subscribe,
    configure: (task) => {
      doTask = task;
    },
    start(next) {
      settings = next;
      begin(next);
      return stop;
    },
    restart: () => {
      if (settings) begin(settings);
    },
    cancel: (errorCode) => runtime?.cancel(errorCode),
  };
}
