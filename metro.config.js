// Plain JavaScript: the types of Expo's configuration contradict each other.
import { getDefaultConfig } from 'expo/metro-config';
import { readBuildSettings } from './tools/bundle/buildSettings.ts';

const settings = readBuildSettings();
// The app reads them from this variable. Metro keeps what it translated apart by its value, so that
// one edition never gets the settings of another from the cache.
process.env.EXPO_PUBLIC_BUILD_SETTINGS = JSON.stringify(settings);

const config = getDefaultConfig(import.meta.dirname);
const usualOptions = config.transformer.getTransformOptions;

config.transformer.getTransformOptions = (entries, bundle, dependencies) => {
  // A page knows who served it; a phone must be told.
  if (bundle.platform === 'android' && !bundle.dev && !settings.server) {
    throw new Error('A release for Android needs its service: SERVER_URL=https://…');
  }
  return usualOptions(entries, bundle, dependencies);
};

export default config;
