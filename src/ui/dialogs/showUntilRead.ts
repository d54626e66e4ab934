import { panelRuntime } from '../../core/panel/panelRuntime';
import { showAlert } from './alerts';

/** Milliseconds that a wall panel takes to fall asleep, which begins with closing its dialogs. */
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
