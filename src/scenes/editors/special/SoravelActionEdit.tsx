import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import {
  ALL_CURTAINS,
  allCurtainsReadiness,
  buildSoravelCommand,
  CURTAIN_COUNT,
  curtainBadge,
  hasValidPaired,
  isRfCommand,
  type PairedMasks,
  RF_COMMANDS,
  type RfCommand,
} from '../../../devices/special/soravel/soravelModel';
import {
  curtainColumns,
  DIRECTION_ICONS,
  learnedText,
  targetLabel,
  targetLearned,
} from '../../../devices/special/soravel/soravelView';
import { ltrLayout } from '../../../i18n/direction';
import { localizeDigits } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import { groupProps } from '../../../ui/accessibility/groupProps';
import { AppRequestState } from '../../../ui/state/AppRequestState';
import type { SceneAction } from '../../model/sceneDraft';
import { ChoiceTile } from '../kit/ChoiceTile';
import { SceneForm } from '../kit/SceneForm';
import { SceneSection } from '../kit/SceneSection';
import { useSceneChannel } from '../kit/useSceneChannel';
import { type ActionFormProps, actionSentence } from '../sceneForm';

const CURTAINS = Array.from({ length: CURTAIN_COUNT }, (_, at) => at + 1);

/** What is not stored is not chosen. */
function startOf(initial: SceneAction | null): {
  target: number | null;
  command: RfCommand | null;
} {
  if (!initial) return { target: 1, command: null };
  const { curtain, command } = initial.data;
  const target = Number(curtain);
  const isTarget = Number.isInteger(target) && target >= 1 && target <= ALL_CURTAINS;
  return { target: isTarget ? target : null, command: isRfCommand(command) ? command : null };
}

/** Sends one curtain, or all of them, in a direction that the controller has learned. */
export function SoravelActionEdit({ reg, initial, onSubmit }: ActionFormProps) {
  const [channel] = useSceneChannel(reg, initial);
  const [choice, setChoice] = useState(() => startOf(initial));
  const { target, command } = choice;
  const paired = channel?.data['paired'];
  if (!channel || !hasValidPaired(paired)) {
    return (
      <SceneForm onAccept={null}>
        <AppRequestState
          compact
          state="error"
          icon="sync-problem"
          title={i18n.t('soravel.syncRequired')}
          message={i18n.t('soravel.sceneStateUnavailableHelp')}
        />
      </SceneForm>
    );
  }
  const isLearned = target !== null && command !== null && targetLearned(paired, target, command);
  const submission = target !== null &&
    command !== null && {
      channel,
      data: { ...buildSoravelCommand(paired, { action: 'send', curtain: target, command }) },
    };

  return (
    <SceneForm
      instructions={groupWarning(paired, target, command)}
      summary={submission ? actionSentence(submission, reg) : undefined}
      onAccept={submission && isLearned && (() => onSubmit(submission))}
    >
      <Targets
        paired={paired}
        chosen={target}
        onChoose={(next) =>
          setChoice({
            target: next,
            // A direction that the newly chosen curtain has not learned would be sent in vain.
            command: command && targetLearned(paired, next, command) ? command : null,
          })
        }
      />
      {target === null ? null : (
        <Directions
          paired={paired}
          target={target}
          chosen={command}
          onChoose={(next) => setChoice({ target, command: next })}
        />
      )}
    </SceneForm>
  );
}

/** Whoever moves all curtains should know it, and how many will stay. */
function groupWarning(paired: PairedMasks, target: number | null, command: RfCommand | null) {
  if (target !== ALL_CURTAINS || !command) return undefined;
  const { learned, partial } = allCurtainsReadiness(paired, command);
  if (partial) {
    return i18n.t('soravel.scenePartialGroupWarning', {
      learned: localizeDigits(learned),
      total: localizeDigits(CURTAIN_COUNT),
    });
  }
  return command === 'stop' ? undefined : i18n.t('soravel.sceneGroupScopeWarning');
}

interface TargetsProps {
  paired: PairedMasks;
  chosen: number | null;
  onChoose: (target: number) => void;
}

function Targets({ paired, chosen, onChoose }: TargetsProps) {
  const columns = curtainColumns(useWindowDimensions().width);
  const title = i18n.t('soravel.sceneSelectTarget');
  return (
    <SceneSection title={title}>
      <View {...groupProps('radiogroup', title)} style={styles.grid}>
        <ChoiceTile
          columns={1}
          icon="select-all"
          label={targetLabel(ALL_CURTAINS)}
          isChosen={chosen === ALL_CURTAINS}
          onPress={() => onChoose(ALL_CURTAINS)}
        />
        {CURTAINS.map((curtain) => {
          const learned = i18n.t(`soravel.badge_${curtainBadge(paired[curtain - 1])}`);
          return (
            <ChoiceTile
              key={curtain}
              columns={columns}
              label={`${targetLabel(curtain)}\n${learned}`}
              accessibilityLabel={`${targetLabel(curtain)}, ${learned}`}
              isChosen={chosen === curtain}
              onPress={() => onChoose(curtain)}
            />
          );
        })}
      </View>
    </SceneSection>
  );
}

interface DirectionsProps {
  paired: PairedMasks;
  target: number;
  chosen: RfCommand | null;
  onChoose: (command: RfCommand) => void;
}

function Directions({ paired, target, chosen, onChoose }: DirectionsProps) {
  const title = i18n.t('soravel.sceneSelectDirection');
  return (
    <SceneSection title={title}>
      <View {...groupProps('radiogroup', title)} style={styles.grid}>
        {RF_COMMANDS.map((command) => (
          <ChoiceTile
            key={command}
            columns={RF_COMMANDS.length}
            icon={DIRECTION_ICONS[command]}
            label={`${i18n.t(`soravel.${command}`)}\n${learnedText(paired, target, command)}`}
            accessibilityLabel={i18n.t(`soravel.${command}`)}
            disabled={!targetLearned(paired, target, command)}
            isChosen={chosen === command}
            onPress={() => onChoose(command)}
          />
        ))}
      </View>
    </SceneSection>
  );
}

// As on the wall: the first curtain stands on the left in Persian, too.
const styles = StyleSheet.create({
  grid: { ...ltrLayout, flexDirection: 'row', flexWrap: 'wrap', margin: -3 },
});
