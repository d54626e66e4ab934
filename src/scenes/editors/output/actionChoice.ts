import { isPlainRecord } from '../../../core/model/records';
import type { PlainRecord, Registration } from '../../../core/model/types';
import type { PlainTextKey } from '../../../i18n/i18n';
import { asNumber, type SceneValue } from '../../model/scene';
import type { SceneAction } from '../../model/sceneDraft';
import type { SceneChannel } from '../../model/sceneTargets';
import type { SceneSegmentOption } from '../kit/SceneSegmented';

/** What a device is told: both together, or `data` alone. What is missing stays as it is. */
interface Command {
  readonly value: SceneValue | null;
  readonly data: PlainRecord;
}

/** What was chosen so far. */
export interface ActionChoice extends Command {
  /** What the scene does already, until another answer is given. */
  readonly stored?: Command;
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
  /** The answers for something new. */
  first: Command;
  /** The answers in what is stored, where they do not stand there as they are asked for. */
  read?: (stored: Command) => Command;
  questions: (choice: Command, output: Output) => Question[];
  /** Offers every output of the device. */
  hasOutputs?: true;
  /** Another output starts with this, where the old value would mean something else. */
  valueOfNewOutput?: (index: number) => SceneValue | undefined;
  instructions?: PlainTextKey;
  /** Set where all answers are needed: it stands in place of the summary until then. */
  unanswered?: PlainTextKey;
  /** What is stored of the choice, null for nothing; what was asked and answered when left out. */
  finish?: (choice: Command) => Command | null;
  /** False for a device that is out of order. */
  isUsable?: (registration: Registration) => boolean;
}

/** The answers with which a form opens. What an older app has not stored is not answered. */
export function openedWith({ first, read }: ActionPlan, initial: SceneAction | null): ActionChoice {
  if (!initial) return first;
  const { value, data } = initial;
  const stored = { value, data };
  return { ...(read ?? withNumber)(stored), stored };
}

const withNumber = ({ value, data }: Command): Command => ({ value: asNumber(value), data });

/** Undefined for a question that was not answered. */
export const answerOf = ({ value, data }: Command, field: Field): unknown =>
  field === 'value' ? (value ?? undefined) : field === 'data' ? data : data[field];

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
export function chosenCommand(plan: ActionPlan, choice: ActionChoice): Command | null {
  if (choice.stored) return choice.stored;
  return plan.finish ? plan.finish(choice) : answersOf(plan, choice);
}

/** Without output the questions are the same; only their options are not. */
export const NO_OUTPUT: Output = { index: 0, data: {} };

/** What was asked and answered: nobody is asked for the colour of a light that is turned off. */
function answersOf({ questions }: ActionPlan, choice: Command): Command | null {
  const { value, data } = choice;
  const fields = questions(choice, NO_OUTPUT).flatMap(({ field, ask }) =>
    ask === 'color' ? COLOR_FIELDS : field,
  );
  const asked = Object.entries(data).filter(([key]) => fields.includes(key));
  return value === null && asked.length === 0 ? null : { value, data: Object.fromEntries(asked) };
}

const COLOR_FIELDS = ['red', 'green', 'blue', 'brightness'];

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
