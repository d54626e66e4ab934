/** The launch picture stays until the first screen is ready. Both do nothing in a browser. */
export { hideAsync as hideSplash, preventAutoHideAsync as keepSplash } from 'expo-splash-screen';
