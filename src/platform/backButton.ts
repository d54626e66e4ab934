import { BackHandler } from 'react-native';

/** The latest listener is asked first; what it answers with true reaches no other. */
export function onBackPress(listener: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', listener);
  return () => subscription.remove();
}
