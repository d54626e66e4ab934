import { inLanguage, type Language } from '../cloud/language.ts';

let language: Language = 'en';

/** What the homes on the screen call a thing of the seed, by its English name. */
export const named = (english: string) => inLanguage(language, english);

export function speak(next: Language) {
  language = next;
}
