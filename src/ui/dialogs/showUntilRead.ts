import { panelRuntime } from '../../core/panel/panelRuntime';
import { showAlert } from './alerts';

/** Milliseconds within which a wall panel that closed a dialog to sleep is asleep. */
const FALLING_ASLEEP = 1000;

const isAsleep = () => panelRuntime.getSnapshot().sleeping;

/** Stands in the way until somebody has answered. On a wall panel that waits for who wakes it. */
export function showUntilRead(title: string, message?: string): void {
  const showAgain = () => showUntilRead(title, message);
  if (!isAsleep()) {
    const onDismiss = () => void setTimeout(() => isAsleep() && showAgain(), FALLING_ASLEEP);
    showAlert(title, message, undefined, { onDismiss });
    return;
  }
  const stop = panelRuntime.subscribe(() => {
    if (isAsleep()) return;
    stop();
    showAgain();
  });
}
