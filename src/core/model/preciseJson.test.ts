import { describe, expect, it } from 'vitest';
import { channelVersion, olderChannelVersion } from './channelVersion';
import { parsePreciseJson } from './preciseJson';

describe('precise JSON', () => {
  it.each([
    ['9007199254740991', 9007199254740991],
    ['9007199254740993', '9007199254740993'],
    ['-9007199254740993', '-9007199254740993'],
    ['{"version":18446744073709551615}', { version: '18446744073709551615' }],
    ['[1,12345678901234567890 , 2]', [1, '12345678901234567890', 2]],
    ['[100000000000000000000.0, 100000000000000000000e2]', [1e20, 1e22]],
    ['0.50000000000000000000', 0.5],
    [
      '{"12345678901234567890":"12345678901234567890"}',
      { '12345678901234567890': '12345678901234567890' },
    ],
    [
      String.raw`["a\" 12345678901234567890",12345678901234567890]`,
      ['a" 12345678901234567890', '12345678901234567890'],
    ],
    [String.raw`["\\",12345678901234567890,"\\\""]`, ['\\', '12345678901234567890', '\\"']],
  ])('reads %s', (json, value) => {
    expect(parsePreciseJson(json)).toEqual(value);
  });

  it('hands back what is no text and refuses what is no JSON', () => {
    const parsed = { a: 1 };
    expect(parsePreciseJson(parsed)).toBe(parsed);
    for (const broken of ['', '{', '"12345678901234567890', '012345678901234567890']) {
      expect(() => parsePreciseJson(broken)).toThrow(SyntaxError);
    }
  });
});

describe('channel versions', () => {
  it.each([
    ['18446744073709551615', 18446744073709551615n],
    [0, 0n],
    ['18446744073709551616', null],
    [-1, null],
    [1.5, null],
    [2 ** 53, null],
    ['1e3', null],
    ['', null],
    [null, null],
  ])('of %j', (value, version) => {
    expect(channelVersion(value)).toBe(version);
  });

  it('compare exactly, and one that is missing is never late', () => {
    expect(olderChannelVersion('18446744073709551614', '18446744073709551615')).toBe(true);
    expect(olderChannelVersion(6, '6')).toBe(false);
    expect(olderChannelVersion(undefined, 6)).toBe(false);
    expect(olderChannelVersion(5, 'unknown')).toBe(false);
  });
});
