import type { BuildConfig } from '../../core/config/buildConfig';
import type { CompanyDetail } from '../../core/config/runtimeConfig';
import { isRTL, select } from '../../i18n/direction';
import { localizeDigits } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { monthName, weekdayNames } from '../../ui/datetime/calendarPage';
import { calendarPartsForDate, localDate } from '../../ui/datetime/dateTimeValues';

/** Names by brand key, for when neither the service nor the build tells one. */
const BRANDS = new Map([
  ['ORIVAN', 'ORIVAN'],
  ['BRENO', 'BRENO SMART'],
  ['MIRALDO', 'Miraldo'],
  ['SOLTU', 'Soltu'],
  ['GANTEV', 'GANTEV'],
]);

const MAX_LENGTH = 96;

const clean = (text: unknown): string =>
  typeof text === 'string'
    ? text
        // oxlint-disable-next-line no-control-regex
        .replace(/[\u0000-\u001f\u007f]/g, '')
        .trim()
        .slice(0, MAX_LENGTH)
    : '';

interface Brand {
  company: Pick<Partial<CompanyDetail>, 'brand_en' | 'brand_fa'>;
  build: { name?: string; extra: Partial<BuildConfig['extra']> };
}

export function screenSaverBrand({ company, build }: Brand): string {
  const names = [clean(company.brand_fa), clean(company.brand_en)];
  return (
    (isRTL() ? names : names.reverse()).find(Boolean) ||
    clean(build.name)
      .replace(/\s+panel$/i, '')
      .trim() ||
    BRANDS.get(clean(build.extra.app_name).toUpperCase()) ||
    select('خانهٔ هوشمند', 'Smart Home')
  );
}

/** The clock of a sleeping panel, in the calendar and the digits of the language. */
export function screenSaverPresentation({ now, ...brand }: Brand & { now: number }) {
  const moment = new Date(now);
  const two = (value: number) => String(value).padStart(2, '0');
  const { day, month, year } = calendarPartsForDate(localDate(moment), i18n.locale);
  const weekday = i18n.t(`calendar.weekday.${weekdayNames('en')[moment.getDay()]!}`);
  return {
    brand: screenSaverBrand(brand),
    time: localizeDigits(`${two(moment.getHours())}:${two(moment.getMinutes())}`),
    date: `${weekday}${select('، ', ', ')}${localizeDigits(`${day} ${monthName(month)} ${year}`)}`,
  };
}
