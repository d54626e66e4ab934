import { useNavigation } from '@react-navigation/native';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { usePanelPolicy } from '../../core/panel/panelContexts';
import { routes } from '../../core/routes';
import { alignStart, row, textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { panelText } from '../../i18n/panelText';
import { openAppSettings } from '../../platform/systemSettings';
import { textTone, withAlpha } from '../../theme/color';
import { elevation, font, radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { useAnnouncement } from '../../ui/accessibility/useAnnouncement';
import { AppIconButton } from '../../ui/buttons/AppIconButton';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppIcon, type IconName } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import {
  type VoiceCommandResult,
  voiceReplyOf,
  voiceStatusPresentation,
  voiceToneColor,
} from './voiceStatus';

interface Props {
  result: VoiceCommandResult;
  /** The spoken answer could not be played. */
  playbackError: boolean;
  onRetryPlayback: () => void;
  onDismiss: () => void;
}

/** What the assistant heard, and what came of it. */
export function VoiceResult({ result, playbackError, onRetryPlayback, onDismiss }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const navigation = useNavigation();
  const { height } = useWindowDimensions();
  const { tone, icon, labelKey } = voiceStatusPresentation(result.status);
  const color = voiceToneColor(tone, theme);
  const label = i18n.t(labelKey);
  const isRefused = result.status === 'PERMISSION_DENIED';
  const isPanel = usePanelPolicy().enabled;
  const reply = isRefused && isPanel ? panelText('microphoneRefused') : voiceReplyOf(result);
  useAnnouncement([label, result.transcript, reply].filter(Boolean).join('. '));

  return (
    <View
      role="status"
      aria-live="polite"
      style={[styles.card, { borderColor: withAlpha(color, 0x66) }]}
    >
      <View style={styles.header}>
        <AppIcon name={icon} type="MaterialCommunityIcons" size={20} color={color} />
        <AppText style={[styles.status, { color: textTone(theme.surfaceElevated, color) }]}>
          {label}
        </AppText>
        <AppIconButton
          name="close"
          size={20}
          color={theme.textSecondary}
          accessibilityLabel={i18n.t('home.voice.dismiss')}
          onPress={onDismiss}
        />
      </View>
      <ScrollView style={{ maxHeight: height / 2 }} contentContainerStyle={styles.body}>
        {result.transcript ? (
          <Said label={i18n.t('home.voice.transcriptLabel')} text={result.transcript} lines={4} />
        ) : null}
        {reply ? <Said label={i18n.t('home.voice.replyLabel')} text={reply} lines={5} /> : null}
        {isRefused && isPanel ? (
          // There the app could be removed: the way leads past the administrator's PIN.
          <Action
            icon="cog"
            label={i18n.t('music.adminSettings')}
            onPress={() => {
              onDismiss();
              navigation.navigate(routes.TABS, { screen: routes.ACCOUNT });
            }}
          />
        ) : null}
        {isRefused && !isPanel && openAppSettings ? (
          <Action
            icon="cog"
            label={i18n.t('home.voice.openSettings')}
            onPress={() => void openAppSettings?.().catch(() => undefined)}
          />
        ) : null}
        {playbackError ? (
          <>
            <AppText style={[styles.text, { color: theme.warningText }]}>
              {i18n.t('home.voice.playbackError')}
            </AppText>
            <Action
              icon="volume-high"
              label={i18n.t('home.voice.playReply')}
              onPress={onRetryPlayback}
            />
          </>
        ) : null}
      </ScrollView>
    </View>
  );
}

function Said({ label, text, lines }: { label: string; text: string; lines: number }) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View>
      <AppText style={styles.label}>{label}</AppText>
      <AppText numberOfLines={lines} style={styles.text}>
        {text}
      </AppText>
    </View>
  );
}

function Action(props: { icon: IconName; label: string; onPress: () => void }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  return (
    <AppPressable accessibilityLabel={props.label} onPress={props.onPress} style={styles.action}>
      <AppIcon name={props.icon} type="MaterialCommunityIcons" size={20} color={theme.accent} />
      <AppText style={styles.actionLabel}>{props.label}</AppText>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    card: {
      ...elevation.raised,
      width: '100%',
      maxWidth: 360,
      borderWidth: 1,
      borderRadius: radius.large,
      backgroundColor: theme.surfaceElevated,
    },
    header: {
      flexDirection: row(),
      alignItems: 'center',
      gap: space.small,
      paddingHorizontal: space.medium,
    },
    status: { flex: 1, fontFamily: font.bold, fontSize: textSize.note },
    body: { gap: space.small, paddingHorizontal: space.medium, paddingBottom: space.medium },
    label: { fontSize: textSize.tiny, color: theme.textSecondary },
    text: { fontSize: textSize.body, textAlign: textStart() },
    action: {
      flexDirection: row(),
      alignItems: 'center',
      alignSelf: alignStart(),
      gap: space.small,
      minHeight: touchSize,
    },
    actionLabel: { fontSize: textSize.note, fontFamily: font.bold, color: theme.accent },
  });
