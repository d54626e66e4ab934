/** A browser hears them everywhere. */
export { View as GestureRoot } from 'react-native';
