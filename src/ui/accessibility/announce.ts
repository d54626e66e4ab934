import { AccessibilityInfo } from 'react-native';

/** Has the screen reader say a text that stands in no live region of the screen. */
export function announce(text: string): void {
  AccessibilityInfo.announceForAccessibility(text);
}
