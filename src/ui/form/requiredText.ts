import * as v from 'valibot';
import { i18n } from '../../i18n/i18n';

/**
 * A text that must not be empty; an absent one counts as empty. Build schemas while drawing, so that
 * they speak the current language.
 */
export function requiredText() {
  const message = i18n.t('error.required');
  return v.pipe(v.nullish(v.string(message), ''), v.nonEmpty(message));
}

/** The name of a thing: blanks alone are none. */
export function requiredName() {
  return v.pipe(requiredText(), v.trim(), v.nonEmpty(i18n.t('error.required')));
}
