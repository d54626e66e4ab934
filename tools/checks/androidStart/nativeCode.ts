import { execFile } from 'node:child_process';
import { globSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { promisify } from 'node:util';

interface ReactNativePackages {
  dependencies: Record<string, { platforms: { android: { sourceDir: string } } }>;
}
interface ExpoPackages {
  modules: { projects: { sourceDir: string }[] }[];
}

/** The modules that React Native itself has on Android. Its other ones are for iOS. */
const OF_REACT_NATIVE = `
  AccessibilityInfo AppState Appearance BlobModule Clipboard DeviceEventManager DeviceInfo
  DialogManagerAndroid ExceptionsManager FileReaderModule HeadlessJsTaskSupport I18nManager
  ImageLoader ImageStoreManager IntentAndroid NativeAnimatedModule NativeDOMCxx
  NativeIdleCallbacksCxx NativeMicrotasksCxx NativePerformanceCxx NativeReactNativeFeatureFlagsCxx
  Networking PermissionsAndroid PlatformConstants ShareModule SoundManager SourceCode
  StatusBarManager ToastAndroid Vibration WebSocketModule`;

/**
 * The native modules and views that an Android project of this app has, among many other names:
 * every word in quotes in the native code of the packages that Gradle would link.
 */
export async function namesInNativeCode(): Promise<ReadonlySet<string>> {
  const [reactNative, expo] = await Promise.all([link('react-native-config'), link('resolve')]);
  const { dependencies }: ReactNativePackages = JSON.parse(reactNative);
  const { modules }: ExpoPackages = JSON.parse(expo);
  const folders = [
    ...Object.values(dependencies).map(({ platforms }) => platforms.android.sourceDir),
    ...modules.flatMap(({ projects }) => projects.map(({ sourceDir }) => sourceDir)),
  ];
  const names = folders.flatMap((folder) =>
    globSync('**/*.{java,kt}', { cwd: folder }).flatMap((file) =>
      [...readFileSync(path.join(folder, file), 'utf8').matchAll(/"(\w+)"/g)].map(
        ([, name = '']) => name,
      ),
    ),
  );
  return new Set([...OF_REACT_NATIVE.trim().split(/\s+/), ...names]);
}

async function link(command: string): Promise<string> {
  const options = [command, '--platform', 'android', '--json'];
  const { stdout } = await promisify(execFile)('expo-modules-autolinking', options);
  return stdout;
}
