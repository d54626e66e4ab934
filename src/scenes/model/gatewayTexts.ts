import { i18n } from '../../i18n/i18n';
import type { SceneCondition } from './scene';
import type { SceneAction } from './sceneDraft';
import type { SceneTarget } from './sceneTargets';
import type { ActionDescription } from './textParts';

export const gatewayConditionText = ({ op, val }: SceneCondition, _target: SceneTarget): string =>
  `${op} ${val}`;

export const gatewayActionDescription = (
  _action: SceneAction,
  _target: SceneTarget,
): ActionDescription => ({
  text: i18n.t('sceneBuilder.configuredAction'),
  hasWarning: false,
});
