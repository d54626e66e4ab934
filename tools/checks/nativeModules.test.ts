import { expect, test } from 'vitest';
import { faultsOf } from './nativeModules.ts';

const once = (name: string, version: string) => ({ name, version, duplicates: null });
const ranges = { 'expo-asset': '~58.0.21', 'expo-linking': '~58.0.17' };

test('a native module stands once, in a version of this Expo', () => {
  const fine = [once('expo-asset', '58.0.22'), once('not-of-expo', '3.0.0')];
  expect(faultsOf({ dependencies: fine, duplicates: [] }, ranges)).toEqual([]);

  const newer = { ...once('expo-asset', '59.0.2'), duplicates: [{ version: '58.0.21' }] };
  const dependencies = [once('expo-linking', '59.0.0')];
  expect(faultsOf({ dependencies, duplicates: [newer] }, ranges)).toEqual([
    'expo-linking is 59.0.0, and this Expo wants ~58.0.17',
    'expo-asset is there twice: 59.0.2 and 58.0.21',
    'expo-asset is 59.0.2, and this Expo wants ~58.0.21',
  ]);
});
