import { useDeviceAccess } from '../../core/family/useLiveHome';
import type { Registration } from '../../core/model/types';
import { useLasting } from '../../ui/state/useLasting';
import type { ChannelCommands } from '../commands/channelCommand';
import { deviceCommandMessageKey } from '../commands/deviceCommandLifecycle';
import { isBlameless } from '../commands/lineAnswer';
import type { CardNotice } from './DeviceCardHeader';
import { useCommandNews } from './useCommandNews';

interface Input {
  reg: Registration;
  commands: Pick<ChannelCommands, 'pending' | 'errors'>;
  /** The device has not said how it stands. */
  isUnknown: boolean;
}

/**
 * The card's small controls have no room for words: what went wrong, and why nothing can be pressed,
 * stands in the header.
 */
export function useCardNotice({ reg, commands, isUnknown }: Input): CardNotice | null {
  const { errors, pending } = commands;
  const { canUse } = useDeviceAccess(reg.pk);
  const isSlow = useLasting(Object.keys(pending).length > 0);
  const [failure] = Object.values(errors);
  useCommandNews({ reg, errors, isSlow });
  if (!reg.device.is_online) return null;
  if (failure) {
    const tone = isBlameless(failure) ? 'quiet' : 'danger';
    return { messageKey: deviceCommandMessageKey(failure), tone };
  }
  if (isSlow) return { messageKey: 'home.commandPending', tone: 'quiet' };
  if (!canUse) return { messageKey: 'access.view', tone: 'quiet' };
  return isUnknown ? { messageKey: 'home.stateUnknown', tone: 'quiet' } : null;
}
