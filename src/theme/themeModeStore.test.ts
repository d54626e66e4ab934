import { expect, it, vi } from 'vitest';
import { storage } from '../core/storage/storage';
import { createThemeModeStore } from './themeModeStore';

vi.mock('../platform/buildSettings');
vi.mock('../platform/dataStore');
vi.mock('../platform/secureStore');

it('keeps the mode for the next start, and starts as the device says without one', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const secure = { ...storage.secure };
  const start = async () => {
    const mode = createThemeModeStore(secure);
    await mode.loadMode();
    return mode;
  };
  const first = await start();
  expect(first.getSnapshot()).toBe('system');
  await first.setMode('dark');
  expect((await start()).getSnapshot()).toBe('dark');

  // The storage answers only after somebody has chosen another one.
  const late = createThemeModeStore(secure);
  const loading = late.loadMode();
  void late.setMode('light');
  await loading;
  expect(late.getSnapshot()).toBe('light');

  secure.get = () => Promise.reject(new Error('locked'));
  expect((await start()).getSnapshot()).toBe('system');
});
