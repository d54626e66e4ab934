import { readFileSync } from 'node:fs';
import { satisfies } from 'semver';
import { run } from '../processes.ts';

interface Installed {
  name: string;
  version: string;
  duplicates: { version: string }[] | null;
}

interface Found {
  dependencies: Installed[];
  duplicates: Installed[];
}

/**
 * Android takes the newest copy of a native module, whoever asked for it, and builds it against this Expo's core.
 * So each module may be there once, in a version that Expo names for its release.
 */
export async function faultsOfNativeModules(): Promise<string[]> {
  // The program ends well whatever it finds, so its answer has to be read.
  const options = ['verify', '--platform', 'android', '--json'];
  const { ok, output } = await run('expo-modules-autolinking', options);
  if (!ok) return [output];
  const found: Found = JSON.parse(output);
  return faultsOf(
    found,
    JSON.parse(readFileSync('node_modules/expo/bundledNativeModules.json', 'utf8')),
  );
}

export function faultsOf(found: Found, ranges: Readonly<Record<string, string>>): string[] {
  const once = found.dependencies.map(({ name, version }) => ({ name, versions: [version] }));
  const twice = found.duplicates.map(({ name, version, duplicates }) => ({
    name,
    versions: [version, ...(duplicates ?? []).map((other) => other.version)],
  }));
  return [...once, ...twice].flatMap(({ name, versions }) => {
    const range = ranges[name];
    const foreign = range ? versions.filter((version) => !satisfies(version, range)) : [];
    return [
      ...(versions.length > 1 ? [`${name} is there twice: ${versions.join(' and ')}`] : []),
      ...foreign.map((version) => `${name} is ${version}, and this Expo wants ${range}`),
    ];
  });
}
