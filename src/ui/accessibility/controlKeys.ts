import type { Role } from 'react-native';

interface KeyProps {
  onKeyDown?: (event: { nativeEvent: unknown }) => void;
}

/** A phone's keyboard works every control by itself. */
export function controlKeys(_role: Role): KeyProps {
  return {};
}
