import { randomBytes } from 'node:crypto';
import type { Cloud } from './cloud.ts';
import { text } from './fields.ts';
import type { Fields } from './fields.ts';
import type { Session, User } from './records.ts';
import { invalid } from './replies.ts';

/** Signs the user in and answers the token. */
export function startSession(cloud: Cloud, user: User, fields: Fields): { token: string } {
  const session: Session = {
    pk: cloud.world.nextPk('session'),
    user,
    appId: text(fields, 'app_id', 1),
    platform: text(fields, 'platform', 1),
    deviceName: text(fields, 'device_name'),
    appVersion: appVersion(fields, 'app_version'),
    lastOnline: cloud.clock.now(),
  };
  const token = randomBytes(24).toString('hex');
  cloud.world.sessions.set(session.pk, session);
  cloud.world.tokens.set(token, session);
  return { token };
}

/** Ends a session: from here on its token is refused. */
export function endSession(cloud: Cloud, session: Session) {
  cloud.world.sessions.delete(session.pk);
  for (const [token, owner] of cloud.world.tokens) {
    if (owner === session) cloud.world.tokens.delete(token);
  }
  cloud.sockets.close(4401, { session });
}

/** Decimal numbers, such as 5.76 for build 5.7.6. */
export function appVersion(fields: Fields, key: string): number {
  const value = fields[key];
  if (typeof value !== 'number' || !(value > 0)) throw invalid(`${key} must be a version number.`);
  return value;
}
