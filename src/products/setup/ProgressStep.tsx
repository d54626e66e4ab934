import { StyleSheet, View } from 'react-native';
import { row } from '../../i18n/direction';
import { i18n, type PlainTextKey } from '../../i18n/i18n';
import { textTone, withAlpha } from '../../theme/color';
import { font, space, textSize } from '../../theme/measures';
import type { Theme, Tone } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { useAnnouncement } from '../../ui/accessibility/useAnnouncement';
import { AppButton } from '../../ui/buttons/AppButton';
import { AppIcon, type IconName } from '../../ui/text/AppIcon';
import { useShortWindow } from '../../ui/surface/useShortWindow';
import { AppText } from '../../ui/text/AppText';
import { useLargeText } from '../../ui/text/useLargeText';
import { ProgressRing } from './ProgressRing';
import { PROVISIONING_STATUS, type ProvisioningStatus } from './provisioning/provisioningState';
import { SetupPage } from './SetupPage';

/** What people see of a long step. */
export interface StepPresentation {
  /** From 0 to 1. */
  progress: number;
  /** An icon of the MaterialCommunityIcons. */
  icon: IconName;
  titleKey: PlainTextKey;
  bodyKey: PlainTextKey;
  /** In place of that text, unless it is empty. */
  body?: string;
  /** How long it may take, and what to do if it does not work. */
  adviceKey: PlainTextKey | null;
}

const OUTCOME_TONES: Partial<Record<ProvisioningStatus, Tone>> = {
  [PROVISIONING_STATUS.SUCCEEDED]: 'success',
  [PROVISIONING_STATUS.FAILED]: 'danger',
};

interface Props extends StepPresentation {
  status: ProvisioningStatus;
  /** The way on; null while there is none. */
  action: { title: string; onPress: () => void } | null;
}

export function ProgressStep({
  status,
  progress,
  icon,
  titleKey,
  bodyKey,
  body = '',
  adviceKey,
  action,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  // On a phone held sideways, and with large letters, the outcome must not lie below the screen.
  const isShort = useShortWindow();
  const large = useLargeText();
  const outcome = OUTCOME_TONES[status];
  const color = theme[outcome ?? 'accentSecondary'];
  const title = i18n.t(titleKey);
  const text = body || i18n.t(bodyKey);
  const advice = adviceKey && i18n.t(adviceKey);
  useAnnouncement(`${title}. ${text}`);
  return (
    <SetupPage
      footer={
        action ? (
          <AppButton {...action} />
        ) : (
          <AppButton title={i18n.t('public.accept')} color={theme.textSecondary} disabled />
        )
      }
    >
      <View style={[styles.block, isShort && (large ? styles.wordsFirst : styles.sideBySide)]}>
        <ProgressRing label={title} progress={progress} color={color} size={isShort ? 88 : 180}>
          {isShort ? (
            <AppIcon name={icon} type="MaterialCommunityIcons" size={36} color={color} />
          ) : (
            <View style={[styles.chip, { backgroundColor: withAlpha(color, 0x18) }]}>
              <AppIcon name={icon} type="MaterialCommunityIcons" size={36} color={color} />
            </View>
          )}
        </ProgressRing>
        <View role="status" aria-live="polite" style={styles.texts}>
          <AppText style={[styles.title, outcome && { color: textTone(theme.background, color) }]}>
            {title}
          </AppText>
          <AppText style={styles.body}>{text}</AppText>
          {advice ? <AppText style={[styles.body, styles.advice]}>{advice}</AppText> : null}
        </View>
      </View>
    </SetupPage>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    block: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: space.huge },
    sideBySide: { flexDirection: row() },
    wordsFirst: { flexDirection: 'column-reverse', justifyContent: 'flex-end' },
    chip: {
      width: 96,
      height: 96,
      borderRadius: 48,
      alignItems: 'center',
      justifyContent: 'center',
    },
    texts: { flexShrink: 1, alignItems: 'center', gap: space.small },
    title: { fontSize: textSize.title, fontFamily: font.bold, textAlign: 'center' },
    body: { fontSize: textSize.note, lineHeight: 22, textAlign: 'center' },
    advice: { color: theme.textSecondary },
  });
