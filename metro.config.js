// Plain JavaScript: the types of Expo's configuration contradict each other.
import { getDefaultConfig } from 'expo/metro-config';
import { readBuildSettings } from './tools/bundle/buildSettings.ts';
import { compileWhole } from './tools/bundle/compileWhole.ts';
import { laterModules } from './tools/bundle/laterModules.ts';
import { listScripts } from './tools/bundle/scriptList.ts';
import { writeUsedGlyphs } from './tools/bundle/usedGlyphs.ts';

const settings = readBuildSettings();
// The app reads them from this variable. Metro keeps what it translated apart by its value, so that
// one edition never gets the settings of another from the cache.
process.env.EXPO_PUBLIC_BUILD_SETTINGS = JSON.stringify(settings);

const config = getDefaultConfig(import.meta.dirname);
const usualOptions = config.transformer.getTransformOptions;
const serialize = config.serializer.customSerializer;

config.transformer.getTransformOptions = async (entries, bundle, dependencies) => {
  // A page knows who served it; a phone must be told.
  if (bundle.platform === 'android' && !bundle.dev && !settings.server) {
    throw new Error('A release for Android needs its service: SERVER_URL=https://…');
  }
  const options = await usualOptions(entries, bundle, dependencies);
  // What starts with the app runs module by module, when something of it is first used.
  const inlineRequires = !bundle.dev && { blockList: laterModules(bundle.platform) };
  return { ...options, transform: { ...options.transform, inlineRequires } };
};

// The page says that it is UTF-8: a Persian letter takes two bytes so, and six as an escape.
config.transformer.minifierConfig.output.ascii_only = false;

const usedGlyphs = writeUsedGlyphs('dist/icons');
config.resolver.resolveRequest = (context, module, platform) => {
  const file = context.dev ? undefined : usedGlyphs.get(module.split('/').slice(-2).join('/'));
  if (!file) return context.resolveRequest(context, module, platform);
  return file.endsWith('.ttf')
    ? { type: 'assetFiles', filePaths: [file] }
    : { type: 'sourceFile', filePath: file };
};

config.serializer.customSerializer = async (entry, polyfills, graph, options) => {
  const result = await serialize(entry, polyfills, graph, options);
  // Only an export has them; a phone gets all in one.
  if (!result.artifacts) return result;
  const artifacts = result.artifacts.map(compileWhole);
  if (process.env.SCRIPT_LIST) listScripts(process.env.SCRIPT_LIST, artifacts, graph);
  return { ...result, artifacts };
};

export default config;
