import type { PlainRecord, Registration } from '../../core/model/types';
import { sceneActionDescription } from '../model/actionTexts';
import type { SceneCondition, SceneValue } from '../model/scene';
import type { DeviceTrigger, SceneAction } from '../model/sceneDraft';
import type { SceneChannel } from '../model/sceneTargets';

/** What someone chose for a device to do. */
export interface ActionSubmission extends Pick<SceneAction, 'presentation'> {
  readonly channel: SceneChannel;
  /** Left out by kinds whose commands stand in `data` alone. */
  readonly value?: SceneValue | null;
  readonly data?: PlainRecord;
}

/** What someone chose to wait for. */
export interface ConditionSubmission {
  readonly channel: SceneChannel;
  readonly condition: SceneCondition;
}

interface SceneFormProps<Element, Submission> {
  /** The device as it is now: it may report while the form is open. */
  reg: Registration;
  /** What is edited; null for something new. A form reads it once, when it opens. */
  initial: Element | null;
  /** Called once, when someone accepts. The form is closed then. */
  onSubmit: (submission: Submission) => void;
}

/** Every form for what a device does in a scene. */
export type ActionFormProps = SceneFormProps<SceneAction, ActionSubmission>;
/** Every form for what a scene waits for. */
export type ConditionFormProps = SceneFormProps<DeviceTrigger, ConditionSubmission>;

/** What a form says of its answers: the words in which the scene will list them. */
export function actionSentence(
  { channel, value = null, data = {}, presentation }: ActionSubmission,
  registration: Registration,
): string {
  const action = { id: '', channelPk: channel.pk, value, data, presentation };
  return sceneActionDescription(action, { registration, channel }).text;
}
