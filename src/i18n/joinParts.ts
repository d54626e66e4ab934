import { i18n } from './i18n';
import { asSentence } from './textDirection';

/** Several short texts in one line. What is missing is left out. */
export const joinParts = (...parts: readonly (string | false | null | undefined)[]): string =>
  asSentence(parts.filter(Boolean).join(' · '), i18n.locale);
