import type { CodeReason } from '../../core/api/endpoints/codeApi';
import { isPlainRecord } from '../../core/model/records';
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

/** Notes for which number a code is on its way: Android may end the app while people wait for the SMS. */
export const sentCode = {
  keep: (sent: SentCode) => change(() => storage.secure.set(KEY, sent)),
  forget: () => change(() => storage.secure.remove(KEY)),

  async read(reason: CodeReason): Promise<SentCode | null> {
    await queue.settled();
    const sent = await storage.secure.getOrDrop(KEY).catch(() => null);
    if (!isPlainRecord(sent) || sent['reason'] !== reason) return null;
    const { phoneNumber, country, sentAt } = sent;
    if (typeof phoneNumber !== 'string' || !isCountry(country)) return null;
    if (typeof sentAt !== 'number' || Math.abs(Date.now() - sentAt) > LASTS) return null;
    return { phoneNumber, country, reason, sentAt };
  },
};
