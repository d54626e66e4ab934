import type { Route } from '../api.ts';
import { text } from '../fields.ts';
import type { Fields } from '../fields.ts';
import { keepPicture } from '../pictures.ts';
import type { User } from '../records.ts';
import { invalid } from '../replies.ts';
import { address } from '../views.ts';

function profileView(user: User, origin: string) {
  return {
    first_name: user.firstName,
    last_name: user.lastName,
    city: user.city,
    birth_date: user.birthDate,
    profile_pic: address(origin, user.picture),
  };
}

function dateOrNothing(fields: Fields, key: string): string {
  const value = text(fields, key);
  if (value === '') return value;
  const date = new Date(`${value}T00:00:00Z`);
  // Dates such as the 31st of April would move on to the next month.
  const exists = !Number.isNaN(date.getTime()) && date.toISOString().startsWith(`${value}T`);
  if (!exists) throw invalid('This date does not exist.');
  return value;
}

export const PROFILE_ROUTES: readonly Route[] = [
  {
    method: 'GET',
    path: 'user/profile',
    answer: ({ user, origin }) => profileView(user, origin),
  },
  {
    method: 'PUT',
    path: 'user/profile',
    form: true,
    answer({ cloud, user, fields, origin }) {
      const next = {
        firstName: text(fields, 'first_name', 1, 100),
        lastName: text(fields, 'last_name', 1, 100),
        city: text(fields, 'city', 0, 100),
        birthDate: dateOrNothing(fields, 'birth_date'),
      };
      if ('profile_pic' in fields) {
        user.picture = keepPicture(cloud, fields.profile_pic, user.picture);
      }
      Object.assign(user, next);
      return profileView(user, origin);
    },
  },
  { method: 'GET', path: 'user/google_account', answer: ({ user }) => user.google },
  {
    method: 'POST',
    path: 'user/google_account',
    answer({ user, fields }) {
      text(fields, 'access_token', 1, 4000);
      user.google = { email: `user${user.pk}@example.com`, picture: null };
      return user.google;
    },
  },
];
