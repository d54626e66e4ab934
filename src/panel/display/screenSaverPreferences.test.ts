import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { JsonStore } from '../../core/storage/storage';
import { createPanelScreenSaverPreferences } from './screenSaverPreferences';

vi.mock('../../platform/buildSettings');
vi.mock('../../platform/dataStore');
vi.mock('../../platform/secureStore');

const KEY = 'panel.ORIVAN.screenSaver';
const stored = (timeoutMinutes: unknown, version = 1) => ({ version, timeoutMinutes });
const anyone = { isCurrent: () => true };

const data = {
  get: vi.fn<JsonStore['get']>(),
  set: vi.fn<JsonStore['set']>(),
};
let preferences = createPanelScreenSaverPreferences(data);
beforeEach(() => {
  vi.useFakeTimers();
  data.get.mockReset().mockResolvedValue(stored(10));
  data.set.mockReset().mockResolvedValue();
  preferences = createPanelScreenSaverPreferences(data);
});
afterEach(() => void vi.useRealTimers());

describe('the idle time of the screen saver', () => {
  it.each([
    ['nothing', null, 5, null],
    ['a choice', stored(15), 15, null],
    ['no choice', stored(7), 5, 'PANEL_SCREEN_SAVER_STORAGE'],
    ['another version', stored(10, 2), 5, 'PANEL_SCREEN_SAVER_STORAGE'],
  ])('reads %s', async (_, record, timeoutMinutes, error) => {
    data.get.mockResolvedValue(record);
    const both = await Promise.all([preferences.load(), preferences.load()]);
    expect(both[0]).toEqual({ timeoutMinutes, loaded: true, error });
    expect(both[1]).toBe(both[0]);
    await preferences.load();
    expect(data.get.mock.calls).toEqual([[KEY]]);
  });

  it('goes on after three seconds without an answer, with the value in effect', async () => {
    await preferences.save(15, anyone);
    data.get.mockReturnValue(new Promise(() => undefined));
    const load = preferences.load({ retry: true });
    await vi.advanceTimersByTimeAsync(3000);
    expect(await load).toMatchObject({ timeoutMinutes: 15, error: 'PANEL_SCREEN_SAVER_STORAGE' });
  });

  it('saves in the order of the calls, and no late read undoes it', async () => {
    let answer = (_record: unknown) => {};
    data.get.mockReturnValue(new Promise((resolve) => (answer = resolve)));
    const load = preferences.load();
    await Promise.all([preferences.save(10, anyone), preferences.save(15, anyone)]);
    answer(stored(1));
    expect(await load).toEqual({ timeoutMinutes: 15, loaded: true, error: null });
    expect(data.set.mock.calls).toEqual([
      [KEY, stored(10)],
      [KEY, stored(15)],
    ]);
  });

  it('saves no other value, and nothing for someone who was locked out meanwhile', async () => {
    await expect(preferences.save(7, anyone)).rejects.toThrow('PANEL_SCREEN_SAVER_VALUE');
    let isCurrent = true;
    const first = preferences.save(1, anyone);
    const second = preferences.save(15, { isCurrent: () => isCurrent });
    isCurrent = false;
    await first;
    await expect(second).rejects.toMatchObject({ code: 'PANEL_POLICY_DENIED' });
    expect(data.set).toHaveBeenCalledTimes(1);
    expect(preferences.getSnapshot().timeoutMinutes).toBe(1);
  });

  it('gives up a write after five seconds, and ignores its late end', async () => {
    let end = () => {};
    data.set.mockReturnValueOnce(new Promise<void>((resolve) => (end = resolve)));
    const saves = [preferences.save(10, anyone), preferences.save(15, anyone)];
    const results = Promise.allSettled(saves);
    await vi.advanceTimersByTimeAsync(5000);
    const reason = new Error('PANEL_SCREEN_SAVER_STORAGE');
    expect(await results).toMatchObject([{ reason }, { reason }]);
    end();
    await vi.advanceTimersByTimeAsync(0);
    expect(data.set).toHaveBeenCalledTimes(1);
    expect(preferences.getSnapshot().timeoutMinutes).toBe(5);
  });
});
