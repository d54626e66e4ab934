import { useState } from 'react';
import { StyleSheet } from 'react-native';
import type { PlainRecord } from '../../../core/model/types';
import { i18n } from '../../../i18n/i18n';
import { font, textSize } from '../../../theme/measures';
import { Slider } from '../../../ui/lists/Slider';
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
  const isAnswered = questions.every(({ field }) => answerOf(choice, field) !== undefined);
  const submission = channel && isAnswered && { channel, ...chosenCommand(plan, choice) };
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
            onAnswer={(answer) => setChoice((held) => answered(held, question.field, answer))}
          />
        </SceneSection>
      ))}
    </SceneForm>
  );
}

const NO_OUTPUT = { index: 0, data: {} };

interface AnswerProps {
  question: Question;
  choice: ActionChoice;
  onAnswer: (answer: SceneValue | PlainRecord) => void;
}

function Answer({ question, choice, onAnswer }: AnswerProps) {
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
    return <ColorAnswer data={choice.data} isOff={choice.value === 0} onChange={onAnswer} />;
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
  return <Quantity question={question} value={Math.round(Number(answer))} onAnswer={onAnswer} />;
}

interface QuantityProps {
  question: Extract<Question, { ask: 'quantity' }>;
  value: number;
  onAnswer: (answer: number) => void;
}

function Quantity({ question, value, onAnswer }: QuantityProps) {
  const { min, max, unit, by } = question;
  const title = i18n.t(question.title);
  const [moving, setMoving] = useState<number | null>(null);
  const text = withUnit(moving ?? value, unit);
  return (
    <>
      {by === 'slider' ? (
        <AppText style={styles.value}>{text}</AppText>
      ) : (
        <SceneStepper
          label={title}
          text={text}
          onStep={(direction) => onAnswer(Math.min(max, Math.max(min, value + direction)))}
        />
      )}
      {by === 'steps' ? null : (
        <Slider
          value={value}
          minimumValue={min}
          maximumValue={max}
          step={1}
          onMove={setMoving}
          onRelease={onAnswer}
          accessibilityLabel={title}
          valueText={text}
        />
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
