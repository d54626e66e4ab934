import { CATALOGUE } from './persian/catalogue.ts';
import { HOUSEHOLD } from './persian/household.ts';

/** The languages in which the seed's household and the maker of its devices can name things. */
export const LANGUAGES = ['en', 'fa'] as const;
export type Language = (typeof LANGUAGES)[number];

const PERSIAN: Readonly<Record<string, string>> = { ...CATALOGUE, ...HOUSEHOLD };

/** The seed is written in English; what has no Persian name keeps its own. */
export function inLanguage(language: Language, english: string): string {
  return language === 'fa' ? (PERSIAN[english] ?? english) : english;
}
