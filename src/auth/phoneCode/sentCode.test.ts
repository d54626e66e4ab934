/*
 * Checks that a noted code is bound to the session it was kept in: the same record is found under
 * the first token and withheld under the second.
 */
import { expect, it, vi } from 'vitest';
import { sessionStore } from '../../core/session/sessionStore';
import type { SentCode } from './codeWizard';
import { sentCode } from './sentCode';

vi.mock('../../platform/dataStore');
vi.mock('../../platform/secureStore');

const signIn = (token: string) => sessionStore.signIn(token, sessionStore.getSnapshot().generation);

it('offers a code that was sent only to the person who asked for it', async () => {
  const country = { pk: 1, name: 'United Kingdom', code: '+44' };
  const sent: SentCode = { phoneNumber: '7700900333', country, reason: 2, sentAt: Date.now() };
  await signIn('first');
  sentCode.keep(sent);
  // Keeping does not wait for storage; reading first lets the queued write finish.
  expect(await sentCode.read(2)).toEqual(sent);
  await signIn('second');
  expect(await sentCode.read(2)).toBeNull();
});
