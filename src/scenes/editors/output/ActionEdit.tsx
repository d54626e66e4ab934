import { useState } from 'react';
import { StyleSheet } from 'react-native';
import type { PlainRecord } from '../../../core/model/types';
import { i18n } from '../../../i18n/i18n';
import { font, textSize } from '../../../theme/measures';
import { Slider } from '../../../ui/lists/Slider';
import { Faded } from '../../../ui/surface/Faded';
import { AppText } from '../../../ui/text/AppText';
import { durationText } from '../../model/actionTexts';
import type { SceneValue } from '../../model/scene';
import { withUnit } from '../../model/textParts';
import { SceneChannelPicker } from '../kit/SceneChannelPicker';
import { SceneForm } from '../kit/SceneForm';
import { SceneSection } from '../kit/SceneSection';
import { SceneSegmented } from '../kit/SceneSegmented';
import { SceneStepper } from '../kit/SceneStepper';
import { useSceneChannel } from '../kit/useSceneChannel';
import { type ActionFormProps, actionSentence } from '../sceneForm';
import {
  type ActionChoice,
  type ActionPlan,
  answered,
  answerOf,
  chosenCommand,
  movedTo,
  nextDuration,
  NO_OUTPUT,
  openedWith,
  type Question,
} from './actionChoice';
import { ColorAnswer } from './ColorAnswer';

/** The form of a kind of device that is described by a plan, as most are. */
export const plannedForm = (plan: ActionPlan) =>
  function PlannedForm(props: ActionFormProps) {
    return <ActionEdit plan={plan} {...props} />;
  };

function ActionEdit({ plan, reg, initial, onSubmit }: ActionFormProps & { plan: ActionPlan }) {
  const [channel, setChannel] = useSceneChannel(reg, initial);
  const [choice, setChoice] = useState(() => openedWith(plan, initial));
  const questions = plan.questions(choice, channel ?? NO_OUTPUT);
  const isOpen = questions.some(({ field }) => answerOf(choice, field) === undefined);
  const command = plan.unanswered && isOpen ? null : chosenCommand(plan, choice);
  const submission = channel && command && { channel, ...command };
  return (
    <SceneForm
      instructions={plan.instructions && i18n.t(plan.instructions)}
      summary={
        submission ? actionSentence(submission, reg) : plan.unanswered && i18n.t(plan.unanswered)
      }
      onAccept={submission && (plan.isUsable?.(reg) ?? true) && (() => onSubmit(submission))}
    >
      {plan.hasOutputs ? (
        <SceneChannelPicker
          registration={reg}
          value={channel}
          onChange={(next) => {
            setChannel(next);
            setChoice((held) => movedTo(plan, held, next.index));
          }}
        />
      ) : null}
      {questions.map((question) => (
        <SceneSection key={question.field} title={question.title && i18n.t(question.title)}>
          <Answer
            question={question}
            choice={choice}
            first={answerOf(plan.first, question.field)}
            onAnswer={(answer) => setChoice((held) => answered(held, question.field, answer))}
          />
        </SceneSection>
      ))}
    </SceneForm>
  );
}

interface AnswerProps {
  question: Question;
  choice: ActionChoice;
  /** Where somebody begins who has chosen nothing yet. */
  first: unknown;
  onAnswer: (answer: SceneValue | PlainRecord) => void;
}

function Answer({ question, choice, first, onAnswer }: AnswerProps) {
  const answer = answerOf(choice, question.field);
  if (question.ask === 'choice') {
    return (
      <SceneSegmented
        accessibilityLabel={question.title && i18n.t(question.title)}
        options={question.options}
        columns={question.columns}
        value={answer}
        onChange={onAnswer}
      />
    );
  }
  if (question.ask === 'color') {
    return <ColorAnswer data={choice.data} onChange={onAnswer} />;
  }
  if (question.ask === 'duration') {
    const seconds = Number(answer);
    return (
      <SceneStepper
        label={i18n.t(question.title)}
        text={seconds > 0 ? durationText(seconds) : i18n.t('public.off')}
        onStep={(direction) => onAnswer(nextDuration(answer, direction))}
      />
    );
  }
  return (
    <Quantity
      question={question}
      value={answer === undefined ? null : Math.round(Number(answer))}
      first={Number(first)}
      onAnswer={onAnswer}
    />
  );
}

interface QuantityProps {
  question: Extract<Question, { ask: 'quantity' }>;
  /** Null while none is chosen. */
  value: number | null;
  first: number;
  onAnswer: (answer: number) => void;
}

function Quantity({ question, value, first, onAnswer }: QuantityProps) {
  const { min, max, unit, by } = question;
  const title = i18n.t(question.title);
  const [moving, setMoving] = useState<number | null>(null);
  const shown = moving ?? value;
  const text = shown === null ? i18n.t('sceneBuilder.notChosen') : withUnit(shown, unit);
  const stepped = (direction: 1 | -1) =>
    value === null ? first : Math.min(max, Math.max(min, value + direction));
  return (
    <>
      {by === 'slider' ? (
        <AppText style={styles.value}>{text}</AppText>
      ) : (
        <SceneStepper
          label={title}
          text={text}
          onStep={(direction) => onAnswer(stepped(direction))}
        />
      )}
      {by === 'steps' ? null : (
        <Faded when={shown === null}>
          <Slider
            value={value ?? min}
            minimumValue={min}
            maximumValue={max}
            step={1}
            onMove={setMoving}
            onRelease={onAnswer}
            accessibilityLabel={title}
            valueText={text}
          />
        </Faded>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  value: {
    fontFamily: font.bold,
    fontSize: textSize.heading,
    lineHeight: 32,
    textAlign: 'center',
    writingDirection: 'ltr',
  },
});
