import { beforeEach, describe, expect, it, vi } from 'vitest';
import { localeStore } from '../i18n/localeStore';
import { reloadApp } from '../platform/reload';
import { languageController } from './language';
import { panelRuntime } from './panel/panelRuntime';
import { storage } from './storage/storage';

vi.mock('../platform/buildSettings');
vi.mock('../platform/dataStore');
vi.mock('../platform/reload');
vi.mock('../platform/secureStore');

const { setLanguage, loadLanguage } = languageController;
const stored = () => storage.secure.get('language');

beforeEach(async () => {
  vi.mocked(reloadApp).mockClear();
  panelRuntime.publish({ enabled: false, adminUnlocked: false });
  await storage.secure.remove('language');
  localeStore.setLocale('fa');
});

describe('changing the language', () => {
  it('stores it, restarts, and switches at once where the app lives on', async () => {
    await setLanguage('en');
    expect(await stored()).toBe('en');
    expect(reloadApp).toHaveBeenCalledExactlyOnceWith('language-change');
    expect(localeStore.getSnapshot()).toBe('en');
  });

  it('takes only the exact codes', async () => {
    await expect(setLanguage('EN')).rejects.toThrow('INVALID_LANGUAGE');
    expect(await stored()).toBeNull();
  });

  it('joins a second press to the first, for the other language too', async () => {
    const first = setLanguage('en');
    expect(setLanguage('fa')).toBe(first);
    await first;
    expect(await stored()).toBe('en');
  });
});

describe('on a wall panel', () => {
  it('only the administrator changes the language', async () => {
    panelRuntime.publish({ enabled: true });
    await expect(setLanguage('en')).rejects.toThrow('PANEL_POLICY_DENIED');
    expect(await stored()).toBeNull();
    panelRuntime.publish({ adminUnlocked: true });
    await setLanguage('en');
    expect(reloadApp).toHaveBeenCalledTimes(1);
  });

  it('a panel that locks while the language is written does not restart', async () => {
    panelRuntime.publish({ enabled: true, adminUnlocked: true });
    const change = setLanguage('en');
    panelRuntime.lock();
    // Whoever unlocks it now did not ask for another language.
    panelRuntime.publish({ adminUnlocked: true });
    await expect(change).rejects.toThrow('PANEL_POLICY_DENIED');
    expect(await stored()).toBe('en');
    expect(reloadApp).not.toHaveBeenCalled();
    expect(localeStore.getSnapshot()).toBe('fa');
  });
});

describe('at the start', () => {
  it.each([
    ['EN', 'en'],
    ['en-US', 'en'],
    ['de', 'fa'],
    [null, 'fa'],
  ])('%j gives %s', async (code, locale) => {
    await storage.secure.set('language', code);
    await loadLanguage();
    expect(localeStore.getSnapshot()).toBe(locale);
  });

  it('is Persian when the storage cannot be read', async () => {
    localeStore.setLocale('en');
    vi.spyOn(storage.secure, 'get').mockRejectedValueOnce(new Error('locked'));
    await loadLanguage();
    expect(localeStore.getSnapshot()).toBe('fa');
  });

  it('leaves the language to a change under way, which restarts the app with it', async () => {
    const change = setLanguage('en');
    await loadLanguage();
    expect(localeStore.getSnapshot()).toBe('fa');
    await change;
  });

  it('a change that begins meanwhile wins over the restored language', async () => {
    const late = Promise.withResolvers<unknown>();
    vi.spyOn(storage.secure, 'get').mockReturnValueOnce(late.promise);
    const restored = loadLanguage();
    await setLanguage('en');
    late.resolve('fa');
    await restored;
    expect(localeStore.getSnapshot()).toBe('en');
  });
});
