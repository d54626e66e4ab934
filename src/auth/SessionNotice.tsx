import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { sessionStore } from '../core/session/sessionStore';
import { useStore } from '../core/shapes/useStore';
import { alignStart, marginStart } from '../i18n/direction';
import { i18n } from '../i18n/i18n';
import { touchSize } from '../theme/measures';
import type { Theme } from '../theme/palettes';
import { useThemedStyles } from '../theme/ThemeProvider';
import { useAnnouncement } from '../ui/accessibility/useAnnouncement';
import { AppPressable } from '../ui/buttons/AppPressable';
import { AppText } from '../ui/text/AppText';

const RETRY_INSET = 12;

/** Tells signed-out people why their session ended or did not begin. */
export function SessionNotice() {
  const styles = useThemedStyles(makeStyles);
  const { top } = useSafeAreaInsets();
  const notice = useStore(sessionStore, (session) => session.notice);
  const [disabled, setDisabled] = useState(false);

  async function retryCleanup() {
    setDisabled(true);
    try {
      await sessionStore.retryCleanup();
    } finally {
      setDisabled(false);
    }
  }

  useAnnouncement(notice && i18n.t(`auth.session.${notice}`));
  if (!notice) return null;
  return (
    <View style={[styles.band, { paddingTop: top }]}>
      <View role="alert" aria-live="polite" style={styles.block}>
        <AppText style={styles.text}>{i18n.t(`auth.session.${notice}`)}</AppText>
        {notice === 'cleanupFailed' ? (
          <AppPressable
            accessibilityLabel={i18n.t('public.tryAgain')}
            busy={disabled}
            onPress={() => void retryCleanup()}
            style={styles.retry}
          >
            <AppText style={styles.retryLabel}>{i18n.t('public.tryAgain')}</AppText>
          </AppPressable>
        ) : null}
      </View>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    band: { backgroundColor: theme.surface },
    // Its text is as wide as the forms beneath.
    block: { width: '100%', maxWidth: 512, alignSelf: 'center', padding: 16 },
    text: { color: theme.textPrimary },
    retry: {
      alignSelf: alignStart(),
      minHeight: touchSize,
      paddingHorizontal: RETRY_INSET,
      // The word, not the room around it, stands under the notice.
      ...marginStart(-RETRY_INSET),
      justifyContent: 'center',
      borderRadius: 8,
    },
    retryLabel: { color: theme.accent },
  });
