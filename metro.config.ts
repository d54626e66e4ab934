import { getDefaultConfig } from 'expo/metro-config';
import { readBuildSettings } from './tools/buildSettings.ts';

const settings = readBuildSettings();
process.env.EXPO_PUBLIC_BUILD_SETTINGS = JSON.stringify(settings);

const config = getDefaultConfig(import.meta.dirname);

export default config;
