import { execFile } from 'node:child_process';
import { globSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { promisify } from 'node:util';
import { formOfExpo, formOfSpec, type Form } from './nativeForms.ts';

interface ReactNativePackages {
  dependencies: Record<string, { root: string; platforms: { android: { sourceDir: string } } }>;
}
interface ExpoPackages {
  modules: { projects: { sourceDir: string }[] }[];
}

export interface NativeCode {
  modules: ReadonlyMap<string, Form>;
  /** Views among many other names: every word in quotes. */
  names: ReadonlySet<string>;
}

/** The modules that React Native itself has on Android. Its other ones are for iOS. */
const OF_REACT_NATIVE = `
  AccessibilityInfo AppState Appearance BlobModule Clipboard DeviceEventManager DeviceInfo
  DialogManagerAndroid ExceptionsManager FileReaderModule HeadlessJsTaskSupport I18nManager
  ImageLoader ImageStoreManager IntentAndroid NativeAnimatedModule NativeDOMCxx
  NativeIdleCallbacksCxx NativeMicrotasksCxx NativePerformanceCxx NativeReactNativeFeatureFlagsCxx
  Networking PermissionsAndroid PlatformConstants ShareModule SoundManager SourceCode
  StatusBarManager ToastAndroid Vibration WebSocketModule`
  .trim()
  .split(/\s+/);

/** Reads what an Android project of this app has out of the packages that Gradle would link. */
export async function readNativeCode(): Promise<NativeCode> {
  const [reactNative, expo] = await Promise.all([link('react-native-config'), link('resolve')]);
  const { dependencies }: ReactNativePackages = JSON.parse(reactNative);
  const { modules }: ExpoPackages = JSON.parse(expo);
  const packages = Object.values(dependencies);

  const kotlin = [
    ...packages.map(({ platforms }) => platforms.android.sourceDir),
    ...modules.flatMap(({ projects }) => projects.map(({ sourceDir }) => sourceDir)),
  ].flatMap((folder) => read(folder, '**/*.{java,kt}'));
  const specs = packages.flatMap(({ root }) => read(root, 'src/**/Native*.ts'));
  const ownSpecs = read('node_modules/react-native/src/private', '**/Native*.js');

  return {
    names: new Set(
      kotlin.flatMap((code) => [...code.matchAll(/"(\w+)"/g)].map(([, name = '']) => name)),
    ),
    modules: new Map([
      ...ownSpecs.flatMap(formOfSpec).filter(([name]) => OF_REACT_NATIVE.includes(name)),
      ...specs.flatMap(formOfSpec),
      ...kotlin.flatMap(formOfExpo),
    ]),
  };
}

async function link(command: string): Promise<string> {
  const options = [command, '--platform', 'android', '--json'];
  const { stdout } = await promisify(execFile)('expo-modules-autolinking', options);
  return stdout;
}

const read = (folder: string, pattern: string) =>
  globSync(pattern, { cwd: folder }).map((file) => readFileSync(path.join(folder, file), 'utf8'));
