import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { localizeNumber } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import { font, textSize } from '../../../theme/measures';
import { Slider } from '../../../ui/lists/Slider';
import { AppText } from '../../../ui/text/AppText';
import { durationText, sceneActionDescription } from '../../model/actionTexts';
import type { SceneValue } from '../../model/scene';
import type { SceneChannel } from '../../model/sceneTargets';
import { SceneChannelPicker } from '../kit/SceneChannelPicker';
import { SceneForm } from '../kit/SceneForm';
import { SceneSection } from '../kit/SceneSection';
import { SceneSegmented } from '../kit/SceneSegmented';
import { SceneStepper } from '../kit/SceneStepper';
import { useSceneChannel } from '../kit/useSceneChannel';
import type { ActionFormProps } from '../sceneForm';
import {
  type ActionChoice,
  type ActionPlan,
  answered,
  answerOf,
  nextDuration,
  type Question,
} from './actionPlans';

/** The form of a kind of device that is described by a plan, as most are. */
export const plannedForm = (plan: ActionPlan) =>
  function PlannedForm(props: ActionFormProps) {
    return <ActionEdit plan={plan} {...props} />;
  };

function ActionEdit({ plan, reg, initial, onSubmit }: ActionFormProps & { plan: ActionPlan }) {
  const [channel, setChannel] = useSceneChannel(reg, initial);
  const [choice, setChoice] = useState(() => plan.start(initial));
  const questions = plan.questions(choice, channel?.index ?? 0);
  const isAnswered = questions.every(({ field }) => answerOf(choice, field) !== undefined);
  const result = plan.finish?.(choice) ?? choice;

  function choose(next: SceneChannel) {
    setChannel(next);
    const value = plan.valueOfNewOutput;
    if (value !== undefined) setChoice((held) => ({ ...held, value }));
  }

  return (
    <SceneForm
      summary={
        isAnswered ? summaryOf(reg, channel, result) : plan.unanswered && i18n.t(plan.unanswered)
      }
      onAccept={channel && isAnswered && (() => onSubmit({ channel, ...result }))}
    >
      {plan.hasOutputs ? (
        <SceneChannelPicker registration={reg} value={channel} onChange={choose} />
      ) : null}
      {questions.map((question) => (
        <SceneSection key={question.field} title={i18n.t(question.title)}>
          <Answer
            question={question}
            answer={answerOf(choice, question.field)}
            onAnswer={(answer) => setChoice((held) => answered(held, question.field, answer))}
          />
        </SceneSection>
      ))}
    </SceneForm>
  );
}

type Registration = ActionFormProps['reg'];

/** The words in which the scene will list it. */
function summaryOf(
  registration: Registration,
  channel: SceneChannel | null,
  { value = 1, data }: ActionChoice,
): string | undefined {
  if (!channel) return undefined;
  const action = { id: '', channelPk: channel.pk, value, data };
  return sceneActionDescription(action, { registration, channel }).text;
}

interface AnswerProps {
  question: Question;
  answer: unknown;
  onAnswer: (answer: SceneValue) => void;
}

function Answer({ question, answer, onAnswer }: AnswerProps) {
  const title = i18n.t(question.title);
  if (question.ask === 'choice') {
    return (
      <SceneSegmented
        accessibilityLabel={title}
        options={question.options}
        value={answer}
        onChange={onAnswer}
      />
    );
  }
  if (question.ask === 'duration') {
    const seconds = Number(answer);
    return (
      <SceneStepper
        label={title}
        text={seconds > 0 ? durationText(seconds) : i18n.t('public.off')}
        onStep={(direction) => onAnswer(nextDuration(answer, direction))}
      />
    );
  }
  const { min, max, unit, by } = question;
  const value = Math.round(Number(answer));
  const text = localizeNumber(value) + unit;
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
          onValueChange={onAnswer}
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
