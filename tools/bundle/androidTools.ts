import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { Environment } from '../processes.ts';

/** Null when everything is there that an Android build needs beside the packages. */
export function problemOfAndroidTools({
  JAVA_HOME = '',
  ANDROID_HOME = '',
}: Environment): string | null {
  const java = path.join(JAVA_HOME, 'release');
  if (!JAVA_HOME || !existsSync(java) || !/^JAVA_VERSION="17\b/m.test(readFileSync(java, 'utf8'))) {
    return 'This needs JDK 17: install it and let JAVA_HOME name its folder.';
  }
  if (!ANDROID_HOME || !existsSync(ANDROID_HOME)) {
    return 'This needs the Android SDK: install Android Studio and let ANDROID_HOME name the folder of its SDK.';
  }
  return null;
}

/** Null when a release can be signed: with the owner's key, or, where none is named, with Android's own. */
export function problemOfSigning(env: Environment): string | null {
  const settings = ['KEYSTORE', 'KEYSTORE_PASSWORD', 'KEY_ALIAS'];
  const missing = settings.filter((name) => !env[name]);
  if (missing.length === settings.length) return null;
  if (missing.length) return `The owner's key also needs ${missing.join(' and ')}.`;
  return existsSync(env.KEYSTORE ?? '') ? null : `There is no keystore at ${env.KEYSTORE}.`;
}
