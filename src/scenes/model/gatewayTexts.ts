import { i18n } from '../../i18n/i18n';
import type { SceneCondition } from './scene';
import type { ActionDescription } from './textParts';

export const gatewayConditionText = ({ op, val }: SceneCondition): string => `${op} ${val}`;

export const gatewayActionDescription = (): ActionDescription => ({
  text: i18n.t('sceneBuilder.configuredAction'),
  hasWarning: false,
});
