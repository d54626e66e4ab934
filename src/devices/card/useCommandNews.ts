import { use, useEffect, useEffectEvent, useRef } from 'react';
import type { Registration } from '../../core/model/types';
import { i18n } from '../../i18n/i18n';
import { announce } from '../../ui/accessibility/announce';
import { ShownPage } from '../../ui/accessibility/shownPage';
import type { ChannelCommands } from '../commands/channelCommand';
import { channelsInOrder } from '../commands/channels';
import { deviceCommandMessageKey } from '../commands/deviceCommandLifecycle';
import { channelDisplayName } from '../tiles/channelDisplayName';

interface Input {
  reg: Registration;
  errors: ChannelCommands['errors'];
  /** A command takes longer than usual. */
  isSlow: boolean;
}

/**
 * Tells those who hear the app how a command goes: once for the device, whichever of its controls
 * asked, on its card or in its dialog.
 */
export function useCommandNews({ reg, errors, isSlow }: Input): void {
  // A page that this one covers may show the same device: only the visible card speaks.
  const isShown = use(ShownPage);
  const told = useRef(errors);
  const say = useEffectEvent((...words: string[]) => {
    if (isShown) announce([reg.name, ...words].join(', '));
  });
  const sayFailures = useEffectEvent((now: typeof errors) => {
    const channels = channelsInOrder(reg);
    for (const channel of channels) {
      const error = now[channel.index];
      if (!error || error === told.current[channel.index]) continue;
      const output = channels.length > 1 ? [channelDisplayName(channel)] : [];
      say(...output, i18n.t(deviceCommandMessageKey(error)));
    }
    told.current = now;
  });
  useEffect(() => {
    if (isSlow) say(i18n.t('home.commandPending'));
  }, [isSlow]);
  useEffect(() => sayFailures(errors), [errors]);
}
