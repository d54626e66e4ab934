import { TEXT_FIELDS } from './keyboard.web';
import type * as native from './typedText';

export const holdsText: typeof native.holdsText = () =>
  [...document.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>(TEXT_FIELDS)].some(
    ({ value }) => value !== '',
  );
