import { Keyboard } from 'react-native';

export const isKeyboardOpen = (): boolean => Keyboard.isVisible();

export function subscribe(listener: (isOpen: boolean) => void): () => void {
  const subscriptions = [
    Keyboard.addListener('keyboardDidShow', () => listener(true)),
    Keyboard.addListener('keyboardDidHide', () => listener(false)),
  ];
  return () => subscriptions.forEach((subscription) => subscription.remove());
}
