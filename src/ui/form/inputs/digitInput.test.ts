import { describe, expect, it } from 'vitest';
import { addedText, codeDigits, localNumber, num0Drop, numToEN } from './digitInput';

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
    ['۰۹۱۲ ۳۴۵ ۶۷۸۹', '9123456789'],
    ['(0912) 345-67.89', '9123456789'],
    ['\u202a+98 912 345 6789\u202c', '9123456789'],
    ['+98 (0) 912 345 6789', '9123456789'],
    ['00989123456789', '9123456789'],
    ['98 9123456789', '9123456789'],
    // The code of another country, and a number that begins like the code of this one.
    ['+44 7700 900101', '+447700900101'],
    ['9812345678', '9812345678'],
    ['+9', '+9'],
    ['+98', ''],
    ['0', ''],
  ])('takes the phone number from "%s"', (text, number) =>
    expect(localNumber(text, '+98')).toBe(number),
  );

  it.each([
    ['کد: ۱۲۳۴۵۶', '123456'],
    ['12-34', '1234'],
    ['12345678', '123456'],
  ])('takes the code from "%s"', (typed, code) => expect(codeDigits(typed, 6)).toBe(code));

  it.each([
    ['1111112', '2'],
    ['2111111', '2'],
    ['111111123456', '123456'],
    ['11۲1111', '۲'],
  ])('finds what was typed into 111111 in %s', (text, added) =>
    expect(addedText(text, '111111')).toBe(added),
  );
});
