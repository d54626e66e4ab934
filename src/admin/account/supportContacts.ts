import type { CompanyDetail } from '../../core/config/runtimeConfig';
import type { PlainTextKey } from '../../i18n/i18n';
import type { IconName } from '../../ui/text/AppIcon';

export interface SupportRow {
  key: string;
  icon: IconName;
  label?: string;
  value: string;
  /** What the system opens for it. */
  address?: string;
}

type Field = keyof CompanyDetail;
interface Entry {
  field: Field;
  icon: IconName;
  label?: string;
  address?: (value: string) => string | undefined;
}

const mail = (value: string) => `mailto:${value}`;
const call = (value: string) => `tel:${value}`;
/** These come from the service: what is no web page would start another app. */
const page = (value: string) => (/^https?:\/\//i.test(value) ? value : undefined);

const SECTIONS: readonly { title: PlainTextKey; entries: readonly Entry[] }[] = [
  {
    title: 'account.supportSectionContact',
    entries: [
      { field: 'email', icon: 'email', address: mail },
      { field: 'telephone_number', icon: 'phone-dial', address: call },
      { field: 'phone_number', icon: 'cellphone', address: call },
    ],
  },
  {
    title: 'account.supportSectionWeb',
    entries: [
      { field: 'website', icon: 'web', address: page },
      { field: 'instagram', icon: 'instagram', address: page },
      { field: 'aparat', icon: 'video-vintage', address: page },
    ],
  },
  {
    title: 'account.supportSectionLocation',
    entries: [
      { field: 'address_googlemaps', icon: 'google-maps', label: 'Google Maps', address: page },
      { field: 'address_neshan', icon: 'navigation', label: 'Neshan', address: page },
      { field: 'address', icon: 'navigation-variant' },
    ],
  },
];

/** What the brand tells of itself; what it leaves out has no row. */
export function supportSections(company: Readonly<Partial<CompanyDetail>>) {
  return SECTIONS.map(({ title, entries }) => ({
    title,
    rows: entries.flatMap(({ field, icon, label, address }): SupportRow[] => {
      const value = company[field];
      if (typeof value !== 'string' || !value) return [];
      return [{ key: field, icon, label, value, address: address?.(value) }];
    }),
  })).filter(({ rows }) => rows.length > 0);
}
