import { panelRuntime } from '../../core/panel/panelRuntime';
import { sessionStore } from '../../core/session/sessionStore';
import { i18n } from '../../i18n/i18n';
import { showAlert } from './alerts';

/** Milliseconds that a wall panel takes to fall asleep, which begins with closing its dialogs. */
const FALLING_ASLEEP = 1000;

const isAsleep = () => panelRuntime.getSnapshot().sleeping;

/**
 * Stands in the way until somebody has answered. On a wall panel that waits for who wakes it. Whoever
 * signs in next does not see it.
 */
export function showUntilRead(title: string, message?: string, onRead = () => {}): void {
  const { generation } = sessionStore.getSnapshot();
  /** Set while the dialog stands there. */
  let hide: (() => void) | null = null;

  function show(): void {
    if (hide || isAsleep()) return;
    const buttons = [{ text: i18n.t('public.accept'), onPress: finish }];
    hide = showAlert(title, message, buttons, {
      onDismiss: () => setTimeout(judge, FALLING_ASLEEP),
    });
  }
  /** The dialog has gone without its button: a person has put it away, or the panel was falling asleep. */
  function judge(): void {
    if (isAsleep()) hide = null;
    else finish();
  }
  function end(): void {
    stops.forEach((stop) => stop());
    hide?.();
  }
  function finish(): void {
    end();
    onRead();
  }
  const stops = [
    panelRuntime.subscribe(show),
    sessionStore.subscribe(() => sessionStore.isCurrent(generation) || end()),
  ];
  show();
}
