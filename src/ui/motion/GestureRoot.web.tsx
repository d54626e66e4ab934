import { View } from 'react-native';
import type * as native from './GestureRoot';

/** A browser hears gestures everywhere. */
export const GestureRoot: typeof native.GestureRoot = (props) => <View {...props} />;
