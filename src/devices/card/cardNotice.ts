import type { Registration } from '../../core/model/types';
import type { ConventionalDeviceController } from '../commands/useConventionalDeviceController';
import { deviceCommandMessageKey } from '../commands/deviceCommandLifecycle';
import { levelAccess } from '../deviceAccess';
import type { CardNotice } from './DeviceCardHeader';

/**
 * The card's small controls have no room for words: what went wrong and why nothing can be pressed
 * stands in the header.
 */
export function cardNotice(
  reg: Registration,
  { online, errors }: Pick<ConventionalDeviceController, 'online' | 'errors'>,
): CardNotice | null {
  const [failure] = Object.values(errors);
  if (!online) return null;
  if (failure) return { messageKey: deviceCommandMessageKey(failure), tone: 'danger' };
  return levelAccess(reg).canUse ? null : { messageKey: 'access.view', tone: 'quiet' };
}
