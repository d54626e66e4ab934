import { i18n } from '../../../i18n/i18n';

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
