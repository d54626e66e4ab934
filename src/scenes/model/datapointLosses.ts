import type { Family, ResourceId } from '../../core/model/types';
import type { PlainTextKey } from '../../i18n/i18n';
import { datapointActionFault, datapointConditionFault } from './gatewayTexts';
import type { Scene } from './scene';
import { findSceneTargets, type SceneTarget } from './sceneTargets';

/** What the scene no longer does since the datapoints of a gateway were changed, in words. */
export function datapointLosses(
  { conditions, actions }: Pick<Scene, 'conditions' | 'actions'>,
  family: Family | null,
): PlainTextKey[] {
  // Nothing else is looked up: a home has hundreds of devices, and they report all the time.
  const watched = conditions.filter(({ condition }) => condition.datapoint_id !== undefined);
  const driven = actions.filter(({ data }) => data['datapoint_id'] !== undefined);
  const targets = findSceneTargets(
    family,
    [...watched, ...driven].map(({ channel }) => channel),
  );
  const isLost = (channel: ResourceId, faultOf: (target: SceneTarget) => PlainTextKey | null) => {
    const target = targets[channel];
    return target !== undefined && faultOf(target) !== null;
  };
  const hasLostTrigger = watched.some(({ channel, condition }) =>
    isLost(channel, (target) => datapointConditionFault(condition, target)),
  );
  const hasLostAction = driven.some(({ channel, data }) =>
    isLost(channel, (target) => datapointActionFault(data, target)),
  );
  const losses: PlainTextKey[] = [];
  if (hasLostTrigger) losses.push('scenes.triggerLost');
  if (hasLostAction) losses.push('scenes.actionLost');
  return losses;
}
