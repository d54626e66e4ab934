import { isPlainRecord } from '../../../core/model/records';
import type { PlainRecord, Registration } from '../../../core/model/types';
import type { PlainTextKey } from '../../../i18n/i18n';
import type { SceneValue } from '../../model/scene';
import type { SceneAction } from '../../model/sceneDraft';
import type { SceneChannel } from '../../model/sceneTargets';
import type { SceneSegmentOption } from '../kit/SceneSegmented';

/** What a device is told: both together, or `data` alone. */
interface Command {
  value?: SceneValue;
  data: PlainRecord;
}

/** What was chosen so far. */
export interface ActionChoice extends Command {
  /** What the scene does already, until another answer is given. */
  stored?: Command;
}

/** Where an answer is kept: in `value`, under a key of `data`, or as all of `data`. */
type Field = string;

export type Question = { field: Field } & (
  | {
      ask: 'choice';
      title?: PlainTextKey;
      options: SceneSegmentOption<SceneValue>[];
      /** How many options stand side by side, in the order of the device. */
      columns?: number;
    }
  | {
      ask: 'quantity';
      title: PlainTextKey;
      min: number;
      max: number;
      unit: string;
      /** A slider for what nobody sets exactly, buttons for what somebody does, or both. */
      by: 'slider' | 'steps' | 'both';
    }
  | { ask: 'duration'; title: PlainTextKey }
  | { ask: 'color'; title?: undefined }
);

type Output = Pick<SceneChannel, 'index' | 'data'>;

/** The form for what one kind of device does in a scene. */
export interface ActionPlan {
  start: (initial: SceneAction | null) => ActionChoice;
  questions: (choice: ActionChoice, output: Output) => Question[];
  /** Offers every output of the device. */
  hasOutputs?: true;
  /** Another output starts with this, where the old value would mean something else. */
  valueOfNewOutput?: (index: number) => SceneValue | undefined;
  instructions?: PlainTextKey;
  /** Stands in place of the summary until all is answered. */
  unanswered?: PlainTextKey;
  /** What is stored of the choice; all of it when left out. */
  finish?: (choice: ActionChoice) => Command;
  /** False for a device that is out of order. */
  isUsable?: (registration: Registration) => boolean;
}

/** The answers with which a form opens. */
export const openedWith = ({ start }: ActionPlan, initial: SceneAction | null): ActionChoice => ({
  ...start(initial),
  ...(initial && { stored: { value: initial.value, data: initial.data } }),
});

export const answerOf = ({ value, data }: ActionChoice, field: Field): unknown =>
  field === 'value' ? value : field === 'data' ? data : data[field];

export function answered(
  { value, data }: ActionChoice,
  field: Field,
  answer: SceneValue | PlainRecord,
): ActionChoice {
  if (isPlainRecord(answer)) return { value, data: answer };
  return field === 'value'
    ? { value: answer, data }
    : { value, data: { ...data, [field]: answer } };
}

/** The choice for another output of the device. */
export const movedTo = (
  { valueOfNewOutput }: ActionPlan,
  { value, data }: ActionChoice,
  index: number,
): ActionChoice => ({ value: valueOfNewOutput?.(index) ?? value, data });

/** What the scene will do. Where no answer was changed, it does just what it did. */
export const chosenCommand = ({ finish }: ActionPlan, choice: ActionChoice): Command =>
  choice.stored ?? (finish ? finish(choice) : choice);

/** Seconds after which a plug turns off by itself; 0 leaves it on. */
const DURATIONS = [0, 10, 20, 30, 40, 50].concat(
  [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 20, 30, 40, 50, 60].map((minutes) => minutes * 60),
);

/** A duration that no step has counts as the first one. */
export function nextDuration(seconds: unknown, direction: 1 | -1): number {
  const at = Math.max(
    0,
    DURATIONS.findIndex((step) => step === seconds),
  );
  return DURATIONS[Math.min(DURATIONS.length - 1, Math.max(0, at + direction))] ?? 0;
}
