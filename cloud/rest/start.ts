import type { Route } from '../api.ts';
import { appVersion } from '../sessions.ts';
import { missing } from '../replies.ts';
import type { Cloud } from '../cloud.ts';

// Bounds of the versions that builds report: 5.7.6 counts as 5.76.
const APP_VERSION = 5.76;

const COUNTRIES = [
  { pk: 1, name: 'United Kingdom', code: '+44', picture: 'gb' },
  { pk: 2, name: 'Iran', code: '+98', picture: 'ir' },
  { pk: 3, name: 'Germany', code: '+49', picture: 'de' },
];

export function isCountry(pk: number): boolean {
  return COUNTRIES.some((country) => country.pk === pk);
}

export function requireBrand(cloud: Cloud, brand: string) {
  if (brand !== cloud.settings.brand) throw missing('The service does not know this brand.');
}

function companyDetail(brand: string, origin: string) {
  return {
    app_name: brand,
    brand_en: 'Orivan',
    brand_fa: 'اوریوان',
    logo_square: `${origin}/media/logo-square.png`,
    logo_complete: `${origin}/media/logo.png`,
    welcome_poster: `${origin}/media/poster.png`,
    primary_color: '#0F766E',
    secondary_color: '#F59E0B',
    powered_by: 'Orivan',
    asr_access: true,
    policies: 'https://example.com/policies',
    website: 'https://example.com',
    instagram: 'https://example.com/instagram',
    aparat: 'https://example.com/aparat',
    email: 'support@example.com',
    telephone_number: '+441134960100',
    phone_number: '+447700900100',
    address: '1 Example Street, Leeds',
    address_googlemaps: 'https://example.com/map',
    address_neshan: 'https://example.com/neshan',
  };
}

const SLIDES = [
  {
    title: 'Your home in one place',
    image: 'slide-home.png',
    description: 'Lights, curtains and heating of every room, a tap away.',
    bg_color: '#0F766E',
  },
  {
    title: 'Scenes that run themselves',
    image: 'slide-scenes.png',
    description: 'Let the house get ready for the evening by itself.',
    bg_color: '#1E3A5F',
  },
];

export const START_ROUTES: readonly Route[] = [
  {
    method: 'GET',
    path: 'country/list',
    open: true,
    answer: ({ cloud, origin }) =>
      COUNTRIES.map(({ picture, name, ...country }) => ({
        ...country,
        name: cloud.world.say(name),
        country_pic: `${origin}/media/flags/${picture}.png`,
      })),
  },
  {
    method: 'GET',
    path: 'company/detail/$',
    open: true,
    answer({ cloud, word, origin }) {
      requireBrand(cloud, word);
      return companyDetail(word, origin);
    },
  },
  {
    method: 'GET',
    path: 'application/latest/$',
    open: true,
    answer: () => ({ version: APP_VERSION, description: '' }),
  },
  {
    method: 'POST',
    path: 'introduction/list',
    answer({ cloud, fields, origin }) {
      appVersion(fields, 'version');
      const { say } = cloud.world;
      return SLIDES.map(({ title, image, description, bg_color }) => ({
        title: say(title),
        image: `${origin}/media/${image}`,
        description: say(description),
        bg_color,
      }));
    },
  },
];
