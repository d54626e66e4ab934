import { AccessibilityInfo, type PressableInstance } from 'react-native';

/** Leads a screen reader to the control. */
export function focusControl(control: PressableInstance | null): void {
  if (control) AccessibilityInfo.sendAccessibilityEvent(control, 'focus');
}
