import { useEffect, useLayoutEffect, useState } from 'react';
import { useStore } from '../../../core/shapes/useStore';
import { PROVISIONING_NETWORK_MODE } from './availability';
import { PROVISIONING_PHASE, PROVISIONING_STATUS } from './provisioningState';
import { createTaskRunner, type ProvisioningTask, type RunSettings } from './provisioningTask';

interface Options extends Partial<RunSettings> {
  /** Another key begins another run. A new `task` alone does not. */
  operationKey?: string;
  task: ProvisioningTask;
}

/** Runs a step's task for as long as the step is shown. */
export function useProvisioningTask({
  enabled = true,
  initialPhase = PROVISIONING_PHASE.IDLE,
  networkMode = PROVISIONING_NETWORK_MODE.ANY,
  operationKey = 'default',
  task,
}: Options) {
  const [runner] = useState(() => createTaskRunner(initialPhase));
  useLayoutEffect(() => runner.configure(task), [runner, task]);
  useEffect(
    () => runner.start({ enabled, initialPhase, networkMode }),
    [runner, enabled, initialPhase, networkMode, operationKey],
  );
  const state = useStore(runner);
  const { restart, cancel } = runner;
  const loading =
    state.status === PROVISIONING_STATUS.RUNNING || state.status === PROVISIONING_STATUS.PAUSED;
  return { state, restart, cancel, loading };
}
