import { useEffect, useState } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { useStore } from '../../core/shapes/useStore';
import { localizeDigits } from '../../i18n/digits';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../buttons/AppPressable';
import { AppText } from '../text/AppText';
import { AppErrorMessage } from './AppErrorMessage';
import { countdownText, createResendCountdown, type ResendCode } from './resendCountdown';

interface Props {
  /** Asks for a new code. Its failure shows here, and the link stays. */
  onResend: ResendCode;
  /** When the last code was sent, in milliseconds of the clock. */
  sentAt: number;
  /** How long people wait before they may ask for another code. */
  seconds?: number;
  style?: StyleProp<ViewStyle>;
}

export function AppResendCode({ onResend, sentAt, seconds = 300, style }: Props) {
  const styles = useThemedStyles(makeStyles);
  const [countdown] = useState(() => createResendCountdown(seconds, sentAt));
  const { remaining, sending, failure } = useStore(countdown.state);

  useEffect(() => {
    countdown.start(sentAt);
    return countdown.stop;
  }, [countdown, sentAt]);

  return (
    <View style={style}>
      <View style={styles.row}>
        <AppText style={styles.text}>{i18n.t('auth.verifyResend')}</AppText>
        {remaining > 0 ? (
          <AppText style={styles.text}>
            {i18n.t('auth.verifyResendIn', { time: localizeDigits(countdownText(remaining)) })}
          </AppText>
        ) : (
          <AppPressable
            accessibilityLabel={i18n.t('auth.verifyResendAction')}
            busy={sending}
            hitSlop={8}
            onPress={() => void countdown.resend(onResend)}
            style={[styles.link, sending && styles.sending]}
          >
            <AppText style={[styles.text, styles.action]}>
              {i18n.t('auth.verifyResendAction')}
            </AppText>
          </AppPressable>
        )}
      </View>
      <AppErrorMessage
        error={failure && failureText(failure.data)}
        visible
        style={styles.failure}
      />
    </View>
  );
}

/** Requests carry a text for people in `data.error`. */
function failureText(data: unknown): string {
  const text = typeof data === 'object' && data !== null && 'error' in data ? data.error : null;
  return typeof text === 'string' && text ? text : i18n.t('error.badRequest');
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    row: {
      flexDirection: row(),
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'center',
      columnGap: space.tiny,
      // The link is taller than the waiting text that it follows.
      minHeight: touchSize,
    },
    text: { color: theme.textSecondary, fontSize: textSize.note },
    link: { minHeight: touchSize, justifyContent: 'center' },
    sending: { opacity: 0.5 },
    failure: { textAlign: 'center' },
    action: { color: theme.accent },
  });
