import { i18n } from '../../i18n/i18n';
import { dialogQueue, type DialogButton } from './dialogQueue';

export type { DialogButton } from './dialogQueue';

interface AlertOptions {
  /** Whether back, Escape and a press beside the dialog close it, as its cancel button would. */
  cancelable?: boolean;
  onDismiss?: () => void;
}

/**
 * Takes what `Alert.alert` takes, and works in a browser too. Returns the function that takes the
 * question away, for when its reason has gone.
 */
export function showAlert(
  title: string,
  message?: string,
  buttons: readonly DialogButton[] = [{ text: i18n.t('public.accept') }],
  { cancelable = true, onDismiss }: AlertOptions = {},
): () => void {
  return dialogQueue.show({ title, message, buttons, cancelable, onDismiss });
}

/** A notice with one button. */
export function AppAlert1B(title: string, message?: string, onPress?: () => void): void {
  showAlert(title, message, [{ text: i18n.t('public.accept'), onPress }]);
}

/** A question whose first answer does what cannot be undone. */
export function AppAlert2B(
  title: string,
  message: string | undefined,
  onAccept?: () => void,
  onCancel?: () => void,
): () => void {
  return showAlert(title, message, [
    { text: i18n.t('public.accept'), style: 'destructive', onPress: onAccept },
    { text: i18n.t('public.cancel'), style: 'cancel', onPress: onCancel },
  ]);
}
