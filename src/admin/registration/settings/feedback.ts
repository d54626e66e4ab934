import { blamelessMessageKey } from '../../../devices/commands/lineAnswer';
import { i18n } from '../../../i18n/i18n';
import type { SettingsResult } from './createDeviceSettings';

type FeedbackKey =
  | 'intro'
  | 'unknown'
  | 'apply'
  | 'refresh'
  | 'checking'
  | 'waiting'
  | 'confirmed'
  | 'unchanged'
  | 'reported'
  | 'timeout'
  | 'failed'
  | 'connection'
  | 'readError'
  | 'incomplete';

export type Feedback = (key: FeedbackKey) => string;

/** How the settings screen speaks of a device; a gateway is called one. */
export const feedbackOf = (isGateway: boolean): Feedback =>
  isGateway
    ? (key) => i18n.t(`modbusGateway.settings.${key}`)
    : (key) => i18n.t(`home.settings.feedback.${key}`);

const WORDS: Partial<Record<SettingsResult, FeedbackKey>> = {
  confirmed: 'confirmed',
  unchanged: 'unchanged',
  incomplete: 'incomplete',
  device_silent: 'timeout',
  not_connected: 'connection',
  line_dead: 'connection',
};

/** How a change ended. */
export function resultText(result: SettingsResult, feedback: Feedback): string {
  const word = WORDS[result];
  const key = blamelessMessageKey(result);
  return word || !key ? feedback(word ?? 'failed') : i18n.t(key);
}
