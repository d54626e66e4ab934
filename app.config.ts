import type { ExpoConfig } from 'expo/config';
import { readBuildSettings } from './tools/buildSettings.ts';

const settings = readBuildSettings();

const config: ExpoConfig = {
  name: settings.name,
  slug: 'home',
  version: settings.version,
  platforms: ['android', 'web'],
  orientation: 'default',
  userInterfaceStyle: 'automatic',
  experiments: { reactCompiler: true },
  web: { bundler: 'metro', output: 'single', lang: 'fa' },
  android: { package: settings.panel ? 'app.home.panel' : 'app.home.phone' },
};

export default config;
