/** Android hears gestures only inside it, and each of its windows needs its own. */
export { GestureHandlerRootView as GestureRoot } from 'react-native-gesture-handler';
