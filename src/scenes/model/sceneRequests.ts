import { type DeviceKindName, deviceKindOf } from '../../core/model/deviceKinds';
import type { ResourceId } from '../../core/model/types';
import { coolerSceneDesiredState } from '../../devices/types/cooler/coolerState';
import type { Scene } from './scene';
import { fromScene, type SceneAction, type SceneDraft, stableText } from './sceneDraft';
import type { SceneTarget, SceneTargets } from './sceneTargets';

/** The kinds of device whose commands stand in `data` alone. */
const WITHOUT_VALUE: ReadonlySet<DeviceKindName> = new Set([
  'cooler',
  'soravel',
  'doorbell',
  'modbus',
]);

/** Only for a draft without problems: an element whose device has gone would be left out. */
export const toCreatePayload = (draft: SceneDraft, family: ResourceId, targets: SceneTargets) => ({
  family,
  name: draft.name,
  description: draft.description,
  list_index: 0,
  active: draft.active,
  ...contentOf(draft, targets),
});

/** Replaces the whole content of the scene. */
export function toUpdatePayload(draft: SceneDraft, stored: Scene, targets: SceneTargets) {
  const { moments, conditions, actions } = contentOf(draft, targets);
  const pksOf = (entries: readonly { pk: ResourceId }[]) => entries.map(({ pk }) => pk);
  return {
    name: draft.name,
    description: draft.description,
    active: draft.active,
    delete_moments: pksOf(stored.moments),
    delete_conditions: pksOf(stored.conditions),
    delete_actions: pksOf(stored.actions),
    add_moments: moments,
    add_conditions: conditions,
    add_actions: actions,
  };
}

/** Whether the service has what is in the draft; its automatic run may be switched apart. */
export function isStoredAs(stored: Scene, draft: SceneDraft, targets: SceneTargets): boolean {
  const print = ({ name, description, ...content }: SceneDraft) =>
    stableText({ name, description, ...contentOf({ ...content, active: true }, targets) });
  return print(fromScene(stored)) === print(draft);
}

function contentOf(
  { active, triggers, actions }: Pick<SceneDraft, 'active' | 'triggers' | 'actions'>,
  targets: SceneTargets,
) {
  return {
    moments: triggers.flatMap((trigger) =>
      trigger.kind === 'time' ? { time: trigger.time, repeat: trigger.repeat, active } : [],
    ),
    conditions: triggers.flatMap((trigger) =>
      trigger.kind === 'time'
        ? []
        : { channel: trigger.channelPk, condition: trigger.condition, active },
    ),
    actions: actions.flatMap((action) => {
      const target = targets[action.channelPk];
      return target ? actionOf(action, target) : [];
    }),
  };
}

function actionOf(action: SceneAction, { registration }: SceneTarget) {
  const { name: kind } = deviceKindOf(registration);
  const { channelPk, value, data } = action;
  return {
    channel: channelPk,
    registration: registration.pk,
    data: (kind === 'cooler' && coolerSceneDesiredState(action)) || data,
    ...(!WITHOUT_VALUE.has(kind) && value !== null && { value }),
  };
}
