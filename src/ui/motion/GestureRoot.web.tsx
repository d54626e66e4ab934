import { View } from 'react-native';
import type * as native from './GestureRoot';

/** A browser hears them everywhere. */
export const GestureRoot: typeof native.GestureRoot = (props) => <View {...props} />;
