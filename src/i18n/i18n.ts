import { fa } from './texts/fa';
import { asInserted, asSentence } from './textDirection';
import type { TextKey, TextParams } from './texts/keys';

export type { TextKey, TextParams };

export type LanguageCode = 'fa' | 'en';

/** The keys whose text has no holes: what a table of labels may hold. */
export type PlainTextKey = {
  [Key in TextKey]: [TextParams<Key>] extends [never] ? Key : never;
}[TextKey];

type Table = { readonly [name: string]: string | boolean | Table };

/** Most homes read Persian: the other language loads for those who chose it. */
const tables: Record<LanguageCode, Table | null> = { fa, en: null };

/** Call it before the language changes. */
export async function loadTexts(language: LanguageCode): Promise<void> {
  if (language === 'en') tables.en ??= (await import('./texts/en')).en;
}

function findText(table: Table, key: string): string {
  let found: string | boolean | Table | undefined = table;
  for (const name of key.split('.')) {
    found = typeof found === 'object' ? found[name] : undefined;
  }
  return typeof found === 'string' ? found : key;
}

/** The text with its "%{name}" holes filled, so that it reads in the right order. */
export function fillIn(text: string, params?: Readonly<Record<string, string | number>>): string {
  if (!params) return asSentence(text, i18n.locale);
  // Inserted by a function, so that "$&" in the name of a room stays as it is.
  const whole = text.replace(/%\{(\w+)\}/g, (hole, name: string) =>
    asInserted(String(params[name] ?? hole)),
  );
  return asSentence(whole, i18n.locale);
}

/**
 * Every text that people read comes from here. Look texts up while drawing, never while a module
 * loads: the language may still change. Numbers are inserted as they are: pass them through
 * `localizeDigits` or `localizeNumber` first.
 */
export const i18n = {
  /** Only the locale store writes it. */
  locale: 'fa' as LanguageCode,

  t<Key extends TextKey>(
    this: void,
    key: Key,
    ...[params]: [TextParams<Key>] extends [never] ? [] : [params: TextParams<Key>]
  ): string {
    return fillIn(findText(tables[i18n.locale] ?? fa, key), params);
  },
};

export type Translate = typeof i18n.t;
