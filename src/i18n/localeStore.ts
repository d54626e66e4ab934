import { i18n, type LanguageCode } from './i18n';

export const DEFAULT_LANGUAGE: LanguageCode = 'fa';

export function isSupportedLanguage(value: unknown): value is LanguageCode {
  return value === 'fa' || value === 'en';
}

/** "en-US" and " EN_gb " are English; what is no language of ours is Persian. */
export function normalizeLanguage(value: unknown): LanguageCode {
  const text = typeof value === 'string' ? value : '';
  const language = text.trim().toLowerCase().split(/[-_]/)[0];
  return isSupportedLanguage(language) ? language : DEFAULT_LANGUAGE;
}

function createLocaleStore() {
  const listeners = new Set<() => void>();
  let snapshot = normalizeLanguage(i18n.locale);
  i18n.locale = snapshot;
  return {
    getSnapshot: () => snapshot,
    subscribe(this: void, listener: () => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    setLocale(this: void, value: unknown) {
      const code = normalizeLanguage(value);
      i18n.locale = code;
      if (code === snapshot) return;
      snapshot = code;
      listeners.forEach((listener) => listener());
    },
  };
}

/** Owns the current language. The application root redraws everything when it changes. */
export const localeStore = createLocaleStore();
