import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { row } from '../../i18n/direction';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { useAnnouncement } from '../../ui/accessibility/useAnnouncement';
import { AppButton } from '../../ui/buttons/AppButton';
import { AppErrorMessage } from '../../ui/form/AppErrorMessage';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import type { SavingState } from './createSceneSaver';
import { OUTCOME_TEXTS, type PartialSave, PHASE_TEXTS } from './saveScene';

interface Props {
  /** The first thing that keeps the scene from being saved. The list of them may be out of sight. */
  issue: string | undefined;
  saving: SavingState;
  onSave: () => void;
  /** Leaves a scene that was saved, though not all that belongs to it. */
  onFinish: () => void;
  /** Puts what was entered over somebody else's version. */
  onSaveOver: () => void;
  /** Turns from one version to the other. */
  onCompare: () => void;
  onKeepOther: () => void;
}

export function SceneSaveFooter({ issue, saving, onSave, onFinish, ...versions }: Props) {
  const styles = useThemedStyles(makeStyles);
  const { bottom } = useSafeAreaInsets();
  const { phase, outcome, rival, error } = saving;
  return (
    <View style={[styles.footer, { paddingBottom: Math.max(bottom, space.medium) }]}>
      {outcome ? (
        <Outcome outcome={outcome} onSave={onSave} onFinish={onFinish} />
      ) : rival ? (
        <TwoVersions isOtherShown={rival.mine !== null} issue={issue} {...versions} />
      ) : (
        <>
          <AppErrorMessage error={error} visible={error !== null} style={styles.error} />
          {error ? null : (
            <AppText role="status" aria-live="polite" style={styles.status}>
              {phase ? i18n.t(PHASE_TEXTS[phase]) : issue}
            </AppText>
          )}
          <AppButton
            title={i18n.t('sceneBuilder.save')}
            disabled={issue !== undefined}
            loading={phase !== null}
            onPress={onSave}
            style={styles.button}
          />
        </>
      )}
    </View>
  );
}

interface OutcomeProps extends Pick<Props, 'onSave' | 'onFinish'> {
  outcome: PartialSave;
}

function Outcome({ outcome, onSave, onFinish }: OutcomeProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <>
      <Panel {...OUTCOME_TEXTS[outcome.phase]} />
      {outcome.recovery ? (
        <AppButton
          title={i18n.t('sceneBuilder.retryRemainingSave')}
          onPress={onSave}
          style={styles.button}
        />
      ) : null}
      <AppButton
        title={i18n.t('sceneBuilder.finishSavedScene')}
        color={outcome.recovery ? theme.textSecondary : undefined}
        onPress={onFinish}
        style={styles.button}
      />
    </>
  );
}

interface VersionsProps extends Pick<Props, 'issue' | 'onSaveOver' | 'onCompare' | 'onKeepOther'> {
  isOtherShown: boolean;
}

/** Somebody else changed the scene meanwhile: nobody's version goes without being asked for. */
function TwoVersions({ isOtherShown, issue, onSaveOver, onCompare, onKeepOther }: VersionsProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <>
      <Panel
        title="sceneBuilder.rivalTitle"
        message={isOtherShown ? 'sceneBuilder.otherVersionMessage' : 'sceneBuilder.rivalMessage'}
      />
      <AppButton
        title={i18n.t(isOtherShown ? 'sceneBuilder.keepOther' : 'sceneBuilder.saveOver')}
        disabled={!isOtherShown && issue !== undefined}
        onPress={isOtherShown ? onKeepOther : onSaveOver}
        style={styles.button}
      />
      <AppButton
        title={i18n.t(isOtherShown ? 'sceneBuilder.backToMine' : 'sceneBuilder.seeOther')}
        color={theme.textSecondary}
        onPress={onCompare}
        style={styles.button}
      />
    </>
  );
}

function Panel({ title, message }: Record<'title' | 'message', PlainTextKey>) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  useAnnouncement(`${i18n.t(title)}. ${i18n.t(message)}`);
  return (
    <View role="status" aria-live="polite" style={styles.panel}>
      <AppIcon
        name="alert-circle-outline"
        type="MaterialCommunityIcons"
        size={23}
        color={theme.warning}
      />
      <View style={styles.texts}>
        <AppText style={styles.title}>{i18n.t(title)}</AppText>
        <AppText style={styles.message}>{i18n.t(message)}</AppText>
      </View>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    footer: {
      width: '100%',
      maxWidth: 760,
      alignSelf: 'center',
      paddingHorizontal: space.screen,
      paddingTop: space.small,
      gap: space.small,
    },
    // Kept free, so that nothing moves when a save begins.
    status: {
      minHeight: 18,
      fontSize: textSize.small,
      lineHeight: 18,
      color: theme.textSecondary,
      textAlign: 'center',
    },
    error: { marginTop: 0, paddingHorizontal: 0, paddingBottom: 0, textAlign: 'center' },
    button: { marginVertical: 0 },
    panel: {
      flexDirection: row(),
      gap: space.medium,
      padding: space.medium,
      borderRadius: radius.medium,
      backgroundColor: withAlpha(theme.warning, 0x1a),
    },
    texts: { flex: 1 },
    title: { fontFamily: font.bold, lineHeight: 24 },
    message: { fontSize: textSize.note, lineHeight: 20 },
  });
