import { Platform } from 'react-native';

/**
 * Names a text input. A label of its own keeps Android's screen reader from saying what was typed,
 * so there the input is led to the words beside it.
 */
export function inputLabel(label: string, wordsId: string) {
  return Platform.OS === 'web' ? { 'aria-label': label } : { accessibilityLabelledBy: wordsId };
}
