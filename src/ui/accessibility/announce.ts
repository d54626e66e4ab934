import { AccessibilityInfo } from 'react-native';

/** Has the screen reader say what no place on the screen that it watches tells. */
export function announce(text: string): void {
  AccessibilityInfo.announceForAccessibility(text);
}
