import { Platform, type Role } from 'react-native';

/**
 * Makes a named group of what belongs together, for browsers. A phone's screen reader would stop at
 * the group to read its content twice, and would no longer scroll a list as it goes.
 */
export function groupProps(role: Role, label: string | undefined) {
  return Platform.OS === 'web' ? { role, 'aria-label': label } : {};
}
