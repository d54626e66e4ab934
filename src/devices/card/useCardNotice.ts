import { useEffect, useState } from 'react';
import type { Registration } from '../../core/model/types';
import { deviceCommandMessageKey } from '../commands/deviceCommandLifecycle';
import type { ConventionalDeviceController } from '../commands/useConventionalDeviceController';
import { levelAccess } from '../deviceAccess';
import type { CardNotice } from './DeviceCardHeader';

/** Milliseconds after which a wait is put into words. Most devices answer long before. */
const PATIENCE = 800;

interface Input {
  reg: Registration;
  controller: Pick<ConventionalDeviceController, 'online' | 'errors' | 'pending'>;
  /** The device has not said how it stands. */
  isUnknown: boolean;
}

/**
 * The card's small controls have no room for words: what went wrong, and why nothing can be pressed,
 * stands in the header.
 */
export function useCardNotice({ reg, controller, isUnknown }: Input): CardNotice | null {
  const { online, errors, pending } = controller;
  const isSlow = useLasting(Object.keys(pending).length > 0);
  const [failure] = Object.values(errors);
  if (!online) return null;
  if (failure) {
    const tone = failure === 'not_connected' ? 'quiet' : 'danger';
    return { messageKey: deviceCommandMessageKey(failure), tone };
  }
  if (isSlow) return { messageKey: 'home.commandPending', tone: 'quiet' };
  if (!levelAccess(reg).canUse) return { messageKey: 'access.view', tone: 'quiet' };
  return isUnknown ? { messageKey: 'home.stateUnknown', tone: 'quiet' } : null;
}

function useLasting(isOn: boolean): boolean {
  const [hasLasted, setHasLasted] = useState(false);
  useEffect(() => {
    if (!isOn) return undefined;
    const timer = setTimeout(() => setHasLasted(true), PATIENCE);
    return () => {
      clearTimeout(timer);
      setHasLasted(false);
    };
  }, [isOn]);
  return isOn && hasLasted;
}
