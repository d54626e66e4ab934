import type { Channel } from '../../core/model/types';
import { localizeNumber } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';

/** The name under which a channel is shown and read out. Channels are counted from one. */
export function channelDisplayName({ name, index }: Pick<Channel, 'name' | 'index'>): string {
  return name?.trim() || `${i18n.t('public.channel')} ${localizeNumber((index ?? 0) + 1, 0)}`;
}
