import { useState } from 'react';
import {
  buildDoorbellSceneCondition,
  buildDoorbellSceneRingAction,
  DOORBELL_SCENE_EVENTS,
  type DoorbellSceneEvent,
  doorbellSceneEventId,
} from '../../../devices/special/doorbell/doorbellModel';
import { i18n } from '../../../i18n/i18n';
import type { IconFamily, IconName } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import { conditionSentence, DOORBELL_EVENT_LABELS } from '../../model/triggerTexts';
import { SceneForm } from '../kit/SceneForm';
import { SceneSection } from '../kit/SceneSection';
import { SceneSegmented } from '../kit/SceneSegmented';
import { useSceneChannel } from '../kit/useSceneChannel';
import type { ActionFormProps, ConditionFormProps } from '../sceneForm';

/** A scene can only ring it: there is nothing to choose. */
export function DoorbellActionEdit({ reg, initial, onSubmit }: ActionFormProps) {
  const [channel] = useSceneChannel(reg, initial);
  const lock = reg.device.settings?.['lock'];
  const isLocked = lock === 1 || lock === true;
  return (
    <SceneForm
      instructions={i18n.t(
        isLocked ? 'doorbell.sceneLockedWarning' : 'doorbell.sceneLockExplanation',
      )}
      summary={i18n.t('doorbell.sceneDuration')}
      onAccept={channel && (() => onSubmit({ channel, data: buildDoorbellSceneRingAction() }))}
    >
      <SceneSection title={i18n.t('doorbell.sceneProduct')}>
        <AppText>{i18n.t('doorbell.sceneRingAction')}</AppText>
      </SceneSection>
    </SceneForm>
  );
}

const ICONS: Readonly<Record<DoorbellSceneEvent['id'], [IconName, IconFamily]>> = {
  ring: ['notifications-active', 'MaterialIcons'],
  free: ['door-open', 'MaterialCommunityIcons'],
  welcome: ['human-greeting', 'MaterialCommunityIcons'],
  trigger: ['motion-sensor', 'MaterialCommunityIcons'],
};

/** Waits for one of the moments that a doorbell tells. */
export function DoorbellConditionEdit({ reg, initial, onSubmit }: ConditionFormProps) {
  const [channel] = useSceneChannel(reg, initial);
  // Nothing is chosen for what was stored and is no event.
  const [event, setEvent] = useState(() =>
    initial ? doorbellSceneEventId(initial.condition) : 'ring',
  );
  const condition = event && buildDoorbellSceneCondition(event);
  const title = i18n.t('doorbell.sceneConditionDescription');
  return (
    <SceneForm
      instructions={i18n.t('doorbell.sceneEventExplanation')}
      summary={
        channel && condition
          ? conditionSentence(condition, { registration: reg, channel })
          : undefined
      }
      onAccept={channel && condition && (() => onSubmit({ channel, condition }))}
    >
      <SceneSection title={title}>
        <SceneSegmented
          accessibilityLabel={title}
          value={event}
          onChange={setEvent}
          options={DOORBELL_SCENE_EVENTS.map(({ id }) => {
            const [icon, iconType] = ICONS[id];
            return { value: id, label: i18n.t(DOORBELL_EVENT_LABELS[id]), icon, iconType };
          })}
        />
      </SceneSection>
    </SceneForm>
  );
}
