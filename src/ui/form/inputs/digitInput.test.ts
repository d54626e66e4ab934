import { describe, expect, it } from 'vitest';
import { codeDigits, num0Drop, numToEN } from './digitInput';

describe('typed digits', () => {
  it.each([
    ['۹۱۲', '912'],
    ['٠٥a', '05a'],
  ])('reads %s as %s', (typed, stored) => expect(numToEN(typed)).toBe(stored));

  it.each([
    ['۰۰۹', '9'],
    ['۰۰', ''],
    ['102', '102'],
  ])('drops the leading zeros of %s', (typed, stored) =>
    expect(num0Drop(numToEN(typed))).toBe(stored),
  );

  it.each([
    ['کد: ۱۲۳۴۵۶', '123456'],
    ['12-34', '1234'],
    ['12345678', '123456'],
  ])('takes the code from "%s"', (typed, code) => expect(codeDigits(typed, 6)).toBe(code));
});
