import * as v from 'valibot';
import { i18n } from '../../i18n/i18n';

/**
 * A text that must not be empty, or of blanks alone; an absent one counts as empty. Build schemas while drawing, so that
 * they speak the current language.
 */
export function requiredText() {
  const message = i18n.t('error.required');
  return v.pipe(v.nullish(v.string(message), ''), v.trim(), v.nonEmpty(message));
}
