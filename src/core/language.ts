import { type LanguageCode, loadTexts } from '../i18n/i18n';
import { isSupportedLanguage, localeStore, normalizeLanguage } from '../i18n/localeStore';
import { holdsText } from '../platform/typedText';
import { panelRuntime } from './panel/panelRuntime';
import { restartApp } from './restartApp';
import { createGeneration } from './shapes/generation';
import { createSingleFlight } from './shapes/queue';
import { insist } from './shapes/retry';
import { storage } from './storage/storage';

const KEY = 'language';

const changes = createGeneration();
const flight = createSingleFlight<void>();

async function change(code: LanguageCode): Promise<void> {
  panelRuntime.assertAdmin();
  const owner = panelRuntime.captureAdmin();
  const assertStillAllowed = () => {
    if (!panelRuntime.owns(owner, true)) throw new Error('PANEL_POLICY_DENIED');
  };
  changes.next();
  await storage.secure.set(KEY, code);
  assertStillAllowed();
  await restartApp('language-change');
  // Where a restart does not replace the running app, the language changes in place.
  await loadTexts(code);
  assertStillAllowed();
  localeStore.setLocale(code);
}

/**
 * A new language is stored and the app restarted: styles are built for one reading direction. On a
 * wall panel this is up to the administrator, who may be locked out while it runs.
 */
export const languageController = {
  /** A call while a change is under way joins it, whatever language it asks for. */
  setLanguage(this: void, code: string): Promise<void> {
    if (!isSupportedLanguage(code)) return Promise.reject(new Error('INVALID_LANGUAGE'));
    return flight.run(() => change(code));
  },

  /** Restores the stored language, unless a change has begun meanwhile. Never rejects. */
  async loadLanguage(this: void): Promise<void> {
    if (flight.pending()) return;
    const before = changes.current();
    const language = normalizeLanguage(await storage.secure.get(KEY).catch(() => null));
    // A browser that cannot fetch the texts of another language speaks Persian until it can.
    await insist(() => loadTexts(language));
    // Another language builds every screen anew, which would cost what somebody has typed meanwhile.
    await insist(async () => {
      if (language !== localeStore.getSnapshot() && holdsText()) throw new Error('TEXT_IS_TYPED');
    });
    if (changes.isCurrent(before)) localeStore.setLocale(language);
  },
};
