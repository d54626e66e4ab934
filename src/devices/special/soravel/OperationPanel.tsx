import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { ltrLayout, row, textStart } from '../../../i18n/direction';
import { localizeDigits } from '../../../i18n/digits';
import { i18n } from '../../../i18n/i18n';
import { joinParts } from '../../../i18n/joinParts';
import { textTone, withAlpha } from '../../../theme/color';
import { elevation, font, radius, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { useAnnouncement } from '../../../ui/accessibility/useAnnouncement';
import type { IconName } from '../../../ui/text/AppIcon';
import { AppIcon } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';
import { blamelessMessageKey } from '../../commands/lineAnswer';
import { SmallAction } from '../SmallAction';
import { isActiveStatus, type SoravelEvent } from './soravelModel';
import {
  isLearning,
  missingCurtains,
  resultTone,
  type ResultTone,
  sweepProgress,
  targetLabel,
} from './soravelView';

interface Props {
  operation: SoravelEvent | null;
  result: SoravelEvent | null;
  cancelDisabled: boolean;
  onCancel: () => void;
  onDismiss: () => void;
}

const ICONS: Readonly<Record<Exclude<ResultTone, 'accent'>, IconName>> = {
  success: 'check-circle',
  warning: 'warning',
  danger: 'error',
};

/** What the device is doing, or how the last operation ended. */
export function OperationPanel({ operation, result, cancelDisabled, onCancel, onDismiss }: Props) {
  const event = operation ?? result;
  return event ? <Band event={event} {...{ cancelDisabled, onCancel, onDismiss }} /> : null;
}

function Band({
  event,
  cancelDisabled,
  onCancel,
  onDismiss,
}: Pick<Props, 'cancelDisabled' | 'onCancel' | 'onDismiss'> & { event: SoravelEvent }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { status, curtain, command } = event;
  const tone = resultTone(event);
  const color = theme[tone];
  const progress = sweepProgress(event);
  const missing = missingCurtains(event).map((number) => localizeDigits(number));

  const title = i18n.t(blamelessMessageKey(event.problem) ?? `soravel.status_${status}`);
  const detail =
    command && curtain ? joinParts(targetLabel(curtain), i18n.t(`soravel.${command}`)) : null;
  const swept =
    progress &&
    i18n.t('soravel.groupProgress', {
      loop: localizeDigits(progress.loop),
      loops: localizeDigits(progress.loops),
      processed: localizeDigits(progress.processed),
      total: localizeDigits(progress.total),
    });
  const missed =
    missing.length > 0
      ? i18n.t('soravel.missingCurtains', {
          curtains: missing.join(i18n.t('soravel.numberSeparator')),
        })
      : null;
  const spoken = [title, detail, swept, missed].filter(Boolean).join('. ');
  useAnnouncement(spoken);

  const isRunning = isActiveStatus(status);
  return (
    <View style={[styles.band, { borderColor: color }]}>
      {tone === 'accent' ? (
        <ActivityIndicator size="small" color={color} />
      ) : (
        <AppIcon name={ICONS[tone]} size={24} color={color} />
      )}
      <View accessible role="status" aria-live="polite" aria-label={spoken} style={styles.texts}>
        <AppText
          numberOfLines={2}
          style={[styles.title, { color: textTone(theme.surfaceElevated, color) }]}
        >
          {title}
        </AppText>
        {detail ? <AppText style={styles.detail}>{detail}</AppText> : null}
        {progress ? (
          <View style={styles.track}>
            <View style={[styles.done, { width: `${progress.fraction * 100}%` }]} />
          </View>
        ) : null}
        {swept ? <AppText style={styles.detail}>{swept}</AppText> : null}
        {missed ? (
          <AppText numberOfLines={2} style={[styles.detail, { color: theme.warningText }]}>
            {missed}
          </AppText>
        ) : null}
      </View>
      {isRunning && isLearning(event) ? (
        <SmallAction
          label={i18n.t('soravel.cancel')}
          disabled={cancelDisabled}
          onPress={onCancel}
        />
      ) : null}
      {isRunning ? null : <SmallAction label={i18n.t('public.close')} onPress={onDismiss} />}
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    band: {
      ...elevation.raised,
      minHeight: 64,
      padding: space.medium,
      borderWidth: 1,
      borderRadius: radius.medium,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      backgroundColor: theme.surfaceElevated,
    },
    texts: { flex: 1, minWidth: 0 },
    title: { fontFamily: font.bold, fontSize: textSize.note, textAlign: textStart() },
    detail: { fontSize: textSize.small, color: theme.textSecondary, textAlign: textStart() },
    track: {
      ...ltrLayout,
      height: 4,
      marginVertical: space.tiny,
      borderRadius: 2,
      overflow: 'hidden',
      backgroundColor: withAlpha(theme.accent, 0x22),
    },
    done: { height: 4, backgroundColor: theme.accent },
  });
