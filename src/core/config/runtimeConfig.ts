import { createStore, type ReadableStore } from '../shapes/store';
import { buildConfig } from './buildConfig';

/** What the service tells of the brand. The first start without it ends before any screen. */
export interface CompanyDetail {
  brand_en: string;
  brand_fa?: string;
  logo_square: string;
  logo_complete: string;
  welcome_poster: string;
  /** "#" and 3, 6 or 8 hexadecimal digits. */
  primary_color: string;
  secondary_color?: string;
  powered_by?: string;
  app_name?: string;
  /** true or "true" grants the voice assistant. */
  asr_access?: boolean | string;
  policies?: string;
  website?: string;
  instagram?: string;
  aparat?: string;
  email?: string;
  telephone_number?: string;
  phone_number?: string;
  address_googlemaps?: string;
  address_neshan?: string;
  address?: string;
}

const store = createStore<Readonly<Partial<CompanyDetail>>>({});

export const runtimeConfig: ReadableStore<Readonly<Partial<CompanyDetail>>> = store;

/**
 * Takes the place of what was known before: the brand has withdrawn what it does not name any more. Left
 * out are values that no screen could show, since only the required ones were checked.
 */
export function applyCompanyDetail(detail: CompanyDetail): void {
  const fields = Object.entries(detail).filter(([, value]) => typeof value !== 'object');
  store.publish(Object.fromEntries(fields));
}

/** The brand as the service names it in paths. */
export function brandKey(): string {
  const named = store.getSnapshot().app_name;
  return typeof named === 'string' && named.trim() ? named : buildConfig.extra.app_name;
}
