import { afterEach, describe, expect, it, vi } from 'vitest';
import { localeStore } from '../../i18n/localeStore';
import { onEachMinute, screenSaverClockDelay } from './minuteClock';
import { screenSaverBrand, screenSaverPresentation } from './screenSaverTexts';

const build = { name: 'Home Panel', extra: { app_name: 'ORIVAN' } };
const unnamed = { extra: {} };

afterEach(() => {
  vi.useRealTimers();
  localeStore.setLocale('fa');
});

describe('the clock of a sleeping panel', () => {
  it.each([
    ['fa', '۰۹:۰۵', 'چهارشنبه، ۱۵ اسفند ۱۴۰۳'],
    ['en', '09:05', 'Wednesday, 5 March 2025'],
  ])('speaks %s', (language, time, date) => {
    localeStore.setLocale(language);
    const now = new Date(2025, 2, 5, 9, 5, 59).getTime();
    expect(screenSaverPresentation({ now, company: {}, build })).toMatchObject({ time, date });
  });

  it.each([
    ['fa', { brand_fa: ' ', brand_en: 'Orivan' }, build, 'Orivan'],
    ['en', { brand_fa: 'اوریوان', brand_en: 'Ori\u0007van' }, build, 'Orivan'],
    ['en', { brand_en: 'x'.repeat(200) }, build, 'x'.repeat(96)],
    ['en', {}, build, 'Home'],
    ['en', {}, { extra: { app_name: 'Breno' } }, 'BRENO SMART'],
    ['en', {}, unnamed, 'Smart Home'],
    ['fa', {}, unnamed, 'خانهٔ هوشمند'],
  ])('names the brand in %s from %o and %o', (language, company, settings, brand) => {
    localeStore.setLocale(language);
    expect(screenSaverBrand({ company, build: settings })).toBe(brand);
  });

  it.each([
    [Date.UTC(2025, 2, 5, 12, 0, 0), 60_000],
    [Date.UTC(2025, 2, 5, 12, 0, 59, 999), 1],
    [Date.UTC(1969, 11, 31, 23, 59, 59, 999), 1],
  ])('waits from %d for the next minute', (now, delay) => {
    expect(screenSaverClockDelay(now)).toBe(delay);
  });

  it('changes with each minute, also after somebody has set the clock of the tablet', () => {
    vi.useFakeTimers({ now: Date.UTC(2025, 2, 5, 12, 0, 50) });
    const seen: string[] = [];
    const stop = onEachMinute(() => seen.push(new Date().toISOString().slice(11, 19)));
    vi.advanceTimersByTime(10_000);
    vi.setSystemTime(Date.UTC(2025, 2, 5, 8, 30, 20));
    vi.advanceTimersByTime(100_000);
    stop();
    vi.advanceTimersByTime(600_000);
    expect(seen).toEqual(['12:01:00', '08:31:20', '08:32:00']);
  });
});
