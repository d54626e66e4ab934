import { StyleSheet, View } from 'react-native';
import type { ResourceId } from '../../core/model/types';
import { localizeDigits } from '../../i18n/digits';
import { i18n } from '../../i18n/i18n';
import { elevation, font, radius, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { useAnnouncement } from '../../ui/accessibility/useAnnouncement';
import { useReducedMotion } from '../../ui/accessibility/useReducedMotion';
import { AppButtonSpinner } from '../../ui/buttons/AppButtonSpinner';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { MotionView, type Motion } from '../../ui/motion/MotionView';
import { VOICE_SIZE } from '../../ui/tabChrome/tabBarLayout';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import { useVoiceAssistant } from './useVoiceAssistant';
import { VoiceResult } from './VoiceResult';
import { voiceStatusPresentation, voiceToneColor } from './voiceStatus';

const spread: Motion = {
  animationName: {
    from: { transform: [{ scale: 1 }], opacity: 0.25 },
    to: { transform: [{ scale: 1.45 }], opacity: 0 },
  },
  animationDuration: 1200,
  animationIterationCount: 'infinite',
  animationTimingFunction: 'ease-out',
};

/** One press to speak, another to send; the answer opens above the button. */
export function VoiceAssistantControl({ familyPK }: { familyPK: ResourceId }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const still = useReducedMotion();
  const [{ phase, elapsed, result, playbackError }, assistant] = useVoiceAssistant();
  const isRecording = phase === 'recording';
  const isBusy = phase === 'preparing' || phase === 'processing';
  useAnnouncement(isRecording ? i18n.t('home.voice.recordingStarted') : null);

  return (
    <View style={styles.column}>
      {result ? (
        <VoiceResult
          result={result}
          playbackError={playbackError}
          onRetryPlayback={assistant.replay}
          onDismiss={assistant.dismiss}
        />
      ) : null}
      {isRecording ? (
        // A timer, which no screen reader counts aloud: the microphone would hear it.
        <View role="timer" style={styles.badge}>
          <AppText style={[styles.badgeText, { color: theme.dangerText }]}>
            {localizeDigits(`00:${String(elapsed).padStart(2, '0')}`)}
          </AppText>
        </View>
      ) : null}
      {isBusy ? (
        <View role="status" style={styles.badge}>
          <AppText style={styles.badgeText}>{i18n.t('home.voice.processing')}</AppText>
        </View>
      ) : null}
      <View style={styles.control}>
        {isRecording && !still ? <MotionView motion={spread} style={styles.pulse} /> : null}
        <AppPressable
          accessibilityLabel={i18n.t(
            isRecording
              ? 'home.voice.stopRecording'
              : isBusy
                ? 'home.voice.processing'
                : 'home.voice.startRecording',
          )}
          accessibilityHint={i18n.t('home.voice.tapHint')}
          accessibilityState={{ selected: isRecording }}
          busy={isBusy}
          // The second tap of a double one neither sends a recording that has just begun, nor begins one.
          purpose={isRecording ? 'send' : 'record'}
          onPress={() => assistant.press(familyPK)}
          pressedStyle={styles.pressed}
          style={[
            styles.button,
            isRecording && { backgroundColor: theme.danger },
            result && {
              borderWidth: 3,
              borderColor: voiceToneColor(voiceStatusPresentation(result.status).tone, theme),
            },
          ]}
        >
          {isBusy ? (
            <AppButtonSpinner size={6} />
          ) : (
            <AppIcon
              name={isRecording ? 'stop' : 'microphone'}
              type="MaterialCommunityIcons"
              size={isRecording ? 27 : 29}
              color={theme.onAccent}
            />
          )}
        </AppPressable>
      </View>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    column: { alignItems: 'center', gap: space.small, pointerEvents: 'box-none' },
    badge: {
      ...elevation.raised,
      paddingHorizontal: space.medium,
      paddingVertical: space.tiny,
      borderRadius: radius.round,
      backgroundColor: theme.surfaceElevated,
    },
    badgeText: { fontSize: textSize.small, fontFamily: font.bold, color: theme.textSecondary },
    control: { width: VOICE_SIZE, height: VOICE_SIZE },
    pulse: {
      ...StyleSheet.absoluteFill,
      borderRadius: VOICE_SIZE / 2,
      backgroundColor: theme.danger,
      pointerEvents: 'none',
    },
    button: {
      ...elevation.raised,
      width: VOICE_SIZE,
      height: VOICE_SIZE,
      borderRadius: VOICE_SIZE / 2,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.accent,
    },
    pressed: { opacity: 0.72, transform: [{ scale: 0.96 }] },
  });
