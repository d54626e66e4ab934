import { expect, it } from 'vitest';
import { firstLoad } from '../bundle/imports.ts';
import { mayStart } from './firstLoad.ts';

it.each([
  ['src/home/HomeScreen.tsx', true],
  ['src/auth/WelcomeScreen.tsx', true],
  ['src/scenes/list/SceneScreen.tsx', false],
  ['@expo/vector-icons/Ionicons', true],
  ['valibot', false],
  ['expo-camera', false],
])('%s may load at every start: %s', (name, may) => {
  expect(mayStart(name)).toBe(may);
});

it('follows what a file needs to run, and neither types nor what it imports later', () => {
  const names = [...firstLoad().keys()];
  expect(names).toContain('src/home/HomeScreen.tsx');
  expect(names).toContain('src/platform/secureStore.web.ts');
  expect(names).not.toContain('src/auth/LoginScreen.tsx');
});
