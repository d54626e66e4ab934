import type { CodeReason } from '../../core/api/endpoints/codeApi';
import { isPlainRecord } from '../../core/model/records';
import { markOf } from '../../core/session/sessionMark';
import { sessionStore } from '../../core/session/sessionStore';
import { isRecent } from '../../core/shapes/isRecent';
import { createQueue } from '../../core/shapes/queue';
import { storage } from '../../core/storage/storage';
import { isCountry } from '../../ui/form/country';
import type { SentCode } from './codeWizard';

const KEY = 'sent_code';
/** Milliseconds. An SMS may take ten minutes, and its reader a few more. */
const LASTS = 30 * 60_000;

const queue = createQueue();

function change(work: () => Promise<void>): void {
  queue.run(work).catch((error: unknown) => console.warn('A sent code was not noted', error));
}

/** Whoever signs in next must not be offered the number of somebody else. */
const markOfSession = () => markOf(sessionStore.getToken() ?? '');

/** Notes for which number a code is on its way: Android may end the app while people wait for the SMS. */
export const sentCode = {
  keep(this: void, sent: SentCode): void {
    const record = { ...sent, session: markOfSession() };
    change(() => storage.secure.set(KEY, record));
  },
  forget: () => change(() => storage.secure.remove(KEY)),

  async read(reason: CodeReason): Promise<SentCode | null> {
    await queue.settled();
    const sent = await storage.secure.getOrDrop(KEY).catch(() => null);
    if (!isPlainRecord(sent) || sent['reason'] !== reason) return null;
    const { phoneNumber, country, sentAt, session } = sent;
    if (session !== markOfSession()) return null;
    if (typeof phoneNumber !== 'string' || !isCountry(country)) return null;
    if (typeof sentAt !== 'number' || !isRecent(sentAt, LASTS)) return null;
    return { phoneNumber, country, reason, sentAt };
  },
};
