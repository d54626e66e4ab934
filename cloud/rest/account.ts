import type { Route } from '../api.ts';
import type { Cloud } from '../cloud.ts';
import { pkOf, text, whole } from '../fields.ts';
import type { Fields } from '../fields.ts';
import type { User } from '../records.ts';
import { invalid, missing } from '../replies.ts';
import { appVersion, endSession, startSession } from '../sessions.ts';
import { address, timeText } from '../views.ts';
import { addUser } from '../world.ts';
import { isCountry, requireBrand } from './start.ts';

const CODE = '123456';
const REASONS = { signUp: 1, phoneChange: 2, recovery: 3 };

interface Contact {
  country: number;
  phone: string;
}

function contactOf(fields: Fields): Contact {
  const phone = text(fields, 'phone_number');
  if (!/^[1-9]\d{9}$/.test(phone) || !phone.includes('9')) {
    throw invalid('This is not a mobile number.');
  }
  const country = pkOf(fields, 'country');
  if (!isCountry(country)) throw invalid('The service does not know this country.');
  return { country, phone };
}

function userWith(cloud: Cloud, { country, phone }: Contact): User | undefined {
  for (const user of cloud.world.users.values()) {
    if (user.country === country && user.phone === phone) return user;
  }
  return undefined;
}

function passwordOf(fields: Fields, key: string): string {
  const password = text(fields, key);
  if (password.length < 5) throw invalid('The password needs at least five characters.');
  return password;
}

function codeKey({ country, phone }: Contact, reason: number): string {
  return `${country}/${phone}/${reason}`;
}

function checkCode(cloud: Cloud, contact: Contact, reason: number, fields: Fields) {
  const sent = cloud.world.codes.has(codeKey(contact, reason));
  if (!sent || text(fields, 'code') !== CODE) throw invalid('The validation code is incorrect.');
}

function useCode(cloud: Cloud, contact: Contact, reason: number, fields: Fields) {
  if (whole(fields, 'reason', 1, 3) !== reason) throw invalid('The code has another reason.');
  checkCode(cloud, contact, reason, fields);
  cloud.world.codes.delete(codeKey(contact, reason));
}

function sendCode(cloud: Cloud, fields: Fields) {
  const contact = contactOf(fields);
  const reason = whole(fields, 'reason', 1, 3);
  const known = userWith(cloud, contact) !== undefined;
  if (reason === REASONS.recovery && !known) throw invalid('This number has no account.');
  if (reason !== REASONS.recovery && known) throw invalid('This number already has an account.');
  cloud.world.codes.add(codeKey(contact, reason));
}

function signUp(cloud: Cloud, fields: Fields) {
  const contact = contactOf(fields);
  const person = {
    ...contact,
    password: passwordOf(fields, 'password'),
    firstName: text(fields, 'first_name', 1),
    lastName: text(fields, 'last_name', 1),
  };
  appVersion(fields, 'app_version');
  if (userWith(cloud, contact)) throw invalid('This number already has an account.');
  useCode(cloud, contact, REASONS.signUp, fields);
  return startSession(cloud, addUser(cloud.world, person), fields);
}

export const ACCOUNT_ROUTES: readonly Route[] = [
  {
    method: 'POST',
    path: 'user/login',
    open: true,
    answer({ cloud, fields }) {
      const user = userWith(cloud, contactOf(fields));
      if (user?.password !== text(fields, 'password')) {
        throw invalid('The phone number or password is incorrect.');
      }
      return startSession(cloud, user, fields);
    },
  },
  {
    method: 'POST',
    path: 'user/signup',
    open: true,
    answer: ({ cloud, fields }) => signUp(cloud, fields),
  },
  {
    method: 'POST',
    path: 'user/password/recover',
    open: true,
    answer({ cloud, fields }) {
      const contact = contactOf(fields);
      const password = passwordOf(fields, 'password');
      const user = userWith(cloud, contact);
      if (!user) throw invalid('This number has no account.');
      useCode(cloud, contact, REASONS.recovery, fields);
      user.password = password;
      return { message: 'Your password has been changed.' };
    },
  },
  {
    method: 'POST',
    path: 'v1/code/send/$',
    open: true,
    answer({ cloud, word, fields }) {
      requireBrand(cloud, word);
      sendCode(cloud, fields);
    },
  },
  {
    method: 'POST',
    path: 'code/verify',
    open: true,
    answer({ cloud, fields }) {
      checkCode(cloud, contactOf(fields), whole(fields, 'reason', 1, 3), fields);
    },
  },
  {
    method: 'POST',
    path: 'user/status',
    answer({ fields, session }) {
      const next = {
        appId: text(fields, 'app_id', 1),
        deviceName: text(fields, 'device_name'),
        appVersion: appVersion(fields, 'app_version'),
      };
      Object.assign(session, next);
    },
  },
  {
    method: 'POST',
    path: 'user/logout',
    open: true,
    answer({ cloud, fields }) {
      const session = cloud.world.tokens.get(String(fields.token));
      if (session) endSession(cloud, session);
    },
  },
  {
    method: 'GET',
    path: 'user/info',
    answer: ({ user, origin }) => ({
      user_id: user.code,
      first_name: user.firstName,
      last_name: user.lastName,
      phone_number: user.phone,
      profile_pic: address(origin, user.picture),
    }),
  },
  {
    method: 'POST',
    path: 'user/password/change',
    answer({ user, fields }) {
      const password = passwordOf(fields, 'password_new');
      if (text(fields, 'password_old') !== user.password) {
        throw invalid('The old password is not correct.');
      }
      user.password = password;
      return { message: 'Your password has been changed.' };
    },
  },
  {
    method: 'POST',
    path: 'user/phone_number/change',
    answer({ cloud, user, fields }) {
      const contact = contactOf(fields);
      if (userWith(cloud, contact)) throw invalid('This number already has an account.');
      useCode(cloud, contact, REASONS.phoneChange, fields);
      Object.assign(user, contact);
      return { message: 'Your number has been changed.' };
    },
  },
  {
    method: 'GET',
    path: 'session/list',
    answer: ({ cloud, user }) =>
      [...cloud.world.sessions.values()]
        .filter((session) => session.user === user)
        .map((session) => ({
          pk: session.pk,
          platform: session.platform,
          device_name: session.deviceName,
          is_online: cloud.sockets.isOnline(session),
          app_version: String(session.appVersion),
          last_online: timeText(session.lastOnline),
        })),
  },
  {
    method: 'DELETE',
    path: 'session/#',
    answer({ cloud, user, pk }) {
      const session = cloud.world.sessions.get(pk);
      if (session?.user !== user) throw missing();
      endSession(cloud, session);
    },
  },
];
