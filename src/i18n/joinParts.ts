import { i18n } from './i18n';
import { asInserted, asSentence } from './textDirection';

/** Several names and short sentences in one line, each in its own order. What is missing is left out. */
export const joinParts = (...parts: readonly (string | false | null | undefined)[]): string =>
  asSentence(parts.flatMap((part) => (part ? asInserted(part) : [])).join(' · '), i18n.locale);
