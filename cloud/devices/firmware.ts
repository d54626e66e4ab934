import type { Cloud } from '../cloud.ts';
import type { Installed } from '../records.ts';
import { later, report, viewersOf } from './reports.ts';

const USUAL_STEPS = [
  { afterMs: 500, state: '10%' },
  { afterMs: 1000, state: '60%' },
  { afterMs: 1000, state: 'FINISH' },
];

/** Starts the update, or answers why it does not. */
export function updateFirmware(cloud: Cloud, installed: Installed): string | void {
  if (!installed.online) return 'offline';
  if (installed.timers.has('firmware')) return 'already updating';
  if (!installed.needsUpdate && installed.current.pk === installed.latest.pk) return 'up to date';
  const { steps = USUAL_STEPS, install } = installed.conduct.firmware;
  // A script is for one update only.
  installed.conduct = { ...installed.conduct, firmware: { install: true } };
  const take = (at: number) => {
    const step = steps[at];
    if (!step) return;
    later(cloud, installed, 'firmware', step.afterMs, () => {
      // A device that left in the middle keeps its old release.
      if (!installed.online) return;
      if (step.state === 'FINISH' && install) finish(cloud, installed);
      const frame = { command: 'firmware_update', pk: installed.pk, state: step.state };
      cloud.sockets.send(viewersOf(installed.zone), frame);
      take(at + 1);
    });
  };
  take(0);
}

function finish(cloud: Cloud, installed: Installed) {
  installed.needsUpdate = false;
  installed.current = installed.latest;
  report(cloud, installed, installed.channels);
}
