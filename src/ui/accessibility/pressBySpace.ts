import type { Role } from 'react-native';

interface KeyProps {
  onKeyDown?: (event: { nativeEvent: unknown }) => void;
}

/** A phone's keyboard presses every control by itself. */
export function pressBySpace(_role: Role): KeyProps {
  return {};
}
