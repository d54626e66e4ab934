/*
 * Runs single values through the account schemas and compares the first message with the expected
 * translation.
 */
import * as v from 'valibot';
import { afterEach, expect, it } from 'vitest';
import { i18n, type PlainTextKey } from '../i18n/i18n';
import { authSchemas } from './schemas';

// The locale is shared by the tests, so each one hands it back as Persian.
afterEach(() => {
  i18n.locale = 'fa';
});

/**
 * Builds the schema anew for each value, in the current language; a valid value gives undefined.
 */
function firstMessage(field: keyof typeof authSchemas, value: unknown): string | undefined {
  return v.safeParse(authSchemas[field](), value).issues?.[0].message;
}

// A null key means valid. 1234567890 passes with ten digits and a 9 among them, 1234567800 lacks
// the 9, and 1239 has it but is too short. Five spaces count as a password, and Persian digits are
// no code.
it.each<[keyof typeof authSchemas, unknown, PlainTextKey | null]>([
  ['phoneNumber', '9121234567', null],
  ['phoneNumber', '1234567890', null],
  ['phoneNumber', '1234567800', 'error.phoneNumberValid'],
  ['phoneNumber', '1239', 'error.phoneNumberLength'],
  ['phoneNumber', '91212345678', 'error.phoneNumberLength'],
  ['phoneNumber', '', 'error.required'],
  ['phoneNumber', undefined, 'error.required'],
  ['password', '     ', null],
  ['password', '1234', 'error.passwordLenght'],
  ['password', '', 'error.required'],
  ['code', '123456', null],
  ['code', '12345a', 'error.codeType'],
  ['code', '۱۲۳۴۵۶', 'error.codeType'],
  ['code', '1234567', 'error.codeLenght'],
  ['code', '12345', 'error.codeLenght'],
  ['code', '', 'error.required'],
  ['isAgree', true, null],
  ['isAgree', false, 'error.agreementRequired'],
  ['isAgree', undefined, 'error.agreementRequired'],
])('%s %j: %s', (field, value, key) => {
  i18n.locale = 'en';
  expect(firstMessage(field, value)).toBe(key ? i18n.t(key) : undefined);
});

it('speaks the language of the moment', () => {
  const persian = firstMessage('password', '');
  i18n.locale = 'en';
  expect(firstMessage('password', '')).not.toBe(persian);
});
