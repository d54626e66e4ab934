import { beforeEach, describe, expect, it, vi } from 'vitest';
import { direction } from './direction';
import { i18n } from './i18n';
import { isSupportedLanguage, localeStore, normalizeLanguage } from './localeStore';

beforeEach(() => localeStore.setLocale('fa'));

describe('texts', () => {
  it('come in the current language with their holes filled', () => {
    const date = () =>
      i18n.t('calendar.monthDayFormat', { month: i18n.t('calendar.month.7'), day: 5 });
    expect(date()).toBe('5 مهر');
    localeStore.setLocale('en');
    expect(date()).toBe('July 5');
  });

  it('take over a name as it is', () => {
    localeStore.setLocale('en');
    expect(i18n.t('home.familySwitchingMessage', { family: '$& %{family}' })).toContain(
      'for $& %{family}…',
    );
  });

  it('do not compile with a wrong key or without their values', () => {
    const wrong = () => [
      // @ts-expect-error no such text
      i18n.t('home.nothing'),
      // @ts-expect-error a family of texts
      i18n.t('home.settings'),
      // @ts-expect-error the number is missing
      i18n.t('home.deviceCount'),
      // @ts-expect-error another value than the text has
      i18n.t('home.deviceCount', { n: 1 }),
    ];
    expect(wrong).not.toThrow();
  });
});

describe('the language', () => {
  it.each([
    ['en', 'en'],
    ['en-US', 'en'],
    [' EN_gb ', 'en'],
    ['fa-IR', 'fa'],
    ['de', 'fa'],
    ['', 'fa'],
    [undefined, 'fa'],
  ])('%j is read as %s', (value, code) => {
    expect(normalizeLanguage(value)).toBe(code);
  });

  it('has exactly two codes', () => {
    expect(['fa', 'en', 'EN', 'fa-IR', ' en'].filter(isSupportedLanguage)).toEqual(['fa', 'en']);
  });

  it('tells each listener once, and only of a change', () => {
    const heard = vi.fn();
    const stop = localeStore.subscribe(heard);
    localeStore.subscribe(heard);
    localeStore.setLocale('EN-us');
    localeStore.setLocale('en');
    expect(heard.mock.calls).toEqual([[]]);
    expect([localeStore.getSnapshot(), i18n.locale]).toEqual(['en', 'en']);
    stop();
    stop();
    localeStore.setLocale('xx');
    expect(heard).toHaveBeenCalledTimes(1);
    expect(i18n.locale).toBe('fa');
  });
});

describe('the layout', () => {
  const d = direction;
  it.each([
    ['isRTL', d.isRTL, true, false],
    ['row', d.row, 'row-reverse', 'row'],
    ['rowReverse', d.rowReverse, 'row', 'row-reverse'],
    ['textStart', d.textStart, 'right', 'left'],
    ['textEnd', d.textEnd, 'left', 'right'],
    ['alignStart', d.alignStart, 'flex-end', 'flex-start'],
    ['alignEnd', d.alignEnd, 'flex-start', 'flex-end'],
    ['select', () => d.select('first', 'second'), 'first', 'second'],
    ['marginStart', () => d.marginStart(8), { marginRight: 8 }, { marginLeft: 8 }],
    ['marginEnd', () => d.marginEnd(8), { marginLeft: 8 }, { marginRight: 8 }],
    ['paddingStart', () => d.paddingStart(8), { paddingRight: 8 }, { paddingLeft: 8 }],
    ['paddingEnd', () => d.paddingEnd(8), { paddingLeft: 8 }, { paddingRight: 8 }],
  ])('%s follows the reading direction', (_, ask, rtl, ltr) => {
    expect(ask()).toStrictEqual(rtl);
    localeStore.setLocale('en');
    expect(ask()).toStrictEqual(ltr);
  });
});
