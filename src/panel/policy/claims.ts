import { panelRuntime } from '../../core/panel/panelRuntime';
import { policyDenied } from '../../core/panel/policy';
import { createGeneration } from '../../core/shapes/generation';

/** The right of a check or a save to go on, under the session and the policy in which it began. */
export interface Claim {
  isCurrent: () => boolean;
  /** Nothing newer has begun. */
  isLatest: () => boolean;
  /** Waits, and throws when the right was lost meanwhile. */
  hold: <T>(work: Promise<T>) => Promise<T>;
  /** Goes on under the policy that it has just changed itself. */
  renew: () => void;
}

export const denied = (reason: string) =>
  Object.assign(new Error('PANEL_POLICY_DENIED'), policyDenied(reason));

/** Each new claim ends those before it. */
export function createClaims() {
  const runs = createGeneration();
  return {
    revoke: () => runs.next(),

    /** `forAdmin`: a lock ends it as well. */
    claim(this: void, forAdmin = false): Claim {
      const run = runs.next();
      const capture = forAdmin ? panelRuntime.captureAdmin : panelRuntime.capture;
      let owner = capture();
      const isLatest = () => runs.isCurrent(run);
      const isCurrent = () => isLatest() && panelRuntime.owns(owner, forAdmin);
      return {
        isLatest,
        isCurrent,
        renew: () => (owner = capture()),
        async hold(work) {
          const result = await work;
          if (!isCurrent()) throw denied('stale-owner');
          return result;
        },
      };
    },
  };
}
