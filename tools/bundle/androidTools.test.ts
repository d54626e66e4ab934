import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, it } from 'vitest';
import { problemOfAndroidTools, problemOfSigning } from './androidTools.ts';

const here = import.meta.dirname;

function java(version: string): string {
  const folder = mkdtempSync(path.join(tmpdir(), 'java-'));
  writeFileSync(path.join(folder, 'release'), `IMPLEMENTOR="Debian"\nJAVA_VERSION="${version}"\n`);
  return folder;
}

it.each([
  [{ ANDROID_HOME: here }, /JDK 17.*JAVA_HOME/],
  [{ ANDROID_HOME: here, JAVA_HOME: here }, /JDK 17/],
  [{ ANDROID_HOME: here, JAVA_HOME: java('25.0.1') }, /JDK 17/],
  [{ JAVA_HOME: java('17.0.15') }, /Android SDK.*ANDROID_HOME/],
  [{ JAVA_HOME: java('17.0.15'), ANDROID_HOME: path.join(here, 'gone') }, /Android SDK/],
  [{ JAVA_HOME: java('17.0.15'), ANDROID_HOME: here }, null],
])('says what is missing for an Android build: %j', (env, problem) => {
  const found = problemOfAndroidTools(env);
  if (problem) expect(found).toMatch(problem);
  else expect(found).toBeNull();
});

it("signs with the owner's key when all of it is named, and with none when none is", () => {
  const key = { KEYSTORE: import.meta.filename, KEYSTORE_PASSWORD: 'secret', KEY_ALIAS: 'home' };
  expect(problemOfSigning({})).toBeNull();
  expect(problemOfSigning(key)).toBeNull();
  expect(problemOfSigning({ ...key, KEY_ALIAS: '' })).toMatch('KEY_ALIAS');
  expect(problemOfSigning({ ...key, KEYSTORE: 'gone.keystore' })).toMatch('gone.keystore');
});
