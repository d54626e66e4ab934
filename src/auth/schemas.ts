import * as v from 'valibot';
import { i18n } from '../i18n/i18n';
import { PHONE_NUMBER_LENGTH } from '../ui/form/inputs/digitInput';
import { requiredText } from '../ui/form/requiredText';

const CODE_LENGTH = 6;
const SHORTEST_PASSWORD = 5;

/**
 * What every account form asks of its fields. Each call speaks the language of that moment, and of
 * several broken rules a form shows the first.
 */
export const authSchemas = {
  /** A phone number as its field delivers it: ASCII digits without leading zeros. */
  phoneNumber: () =>
    v.pipe(
      requiredText(),
      v.includes('9', i18n.t('error.phoneNumberValid')),
      v.length(PHONE_NUMBER_LENGTH, i18n.t('error.phoneNumberLength')),
    ),

  password: () =>
    v.pipe(requiredText(), v.minLength(SHORTEST_PASSWORD, i18n.t('error.passwordLenght'))),

  /** The code of an SMS. */
  code: () =>
    v.pipe(
      requiredText(),
      v.regex(/^[0-9]+$/, i18n.t('error.codeType')),
      v.length(CODE_LENGTH, i18n.t('error.codeLenght')),
    ),

  isAgree: () => {
    const message = i18n.t('error.agreementRequired');
    return v.pipe(v.nullish(v.boolean(message), false), v.value(true, message));
  },
};
