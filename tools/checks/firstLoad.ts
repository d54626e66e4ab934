import { firstLoad } from '../bundle/imports.ts';

/** What is first opened later, through `lazyPart` or a row of `src/app/navigation/screens.ts`. */
const LATER =
  /^src\/(admin|auth|devices\/card|home\/(devicesView|floorPlan)|media|panel|products|scenes)\//;

/** What of them the first screen cannot do without. */
const NEEDED = [
  'src/admin/ClosedScreen.tsx',
  'src/admin/registration/withDeviceAccess.tsx',
  'src/auth/SessionNotice.tsx',
  'src/auth/WelcomeScreen.tsx',
  'src/home/floorPlan/floorPlan.ts',
];

/** The packages that the first screen needs. */
const PACKAGES = [
  '@expo/vector-icons',
  '@react-native-async-storage/async-storage',
  '@react-native-community/netinfo',
  '@react-navigation/bottom-tabs',
  '@react-navigation/native',
  '@react-navigation/native-stack',
  'expo',
  'expo-constants',
  'expo-crypto',
  'expo-font',
  'expo-location',
  'expo-navigation-bar',
  'expo-secure-store',
  'expo-splash-screen',
  'react',
  'react-native',
  'react-native-safe-area-context',
];

/** A feature adds its rows and merge rules to the first load, and nothing else. */
export const mayStart = (name: string): boolean =>
  name.startsWith('src/') || name === 'index.ts'
    ? !LATER.test(name) || NEEDED.includes(name)
    : PACKAGES.some((allowed) => name === allowed || name.startsWith(`${allowed}/`));

/** One line for each file or package that every start would have to load for a later screen. */
export function faultsOfFirstLoad(): string[] {
  return [...firstLoad()]
    .filter(([name, importer]) => !mayStart(name) && mayStart(importer))
    .map(
      ([name, importer]) =>
        `${importer} makes every start load ${name}: import() it where it is first needed`,
    );
}
