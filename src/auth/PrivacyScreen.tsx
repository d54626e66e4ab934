import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { i18n } from '../i18n/i18n';
import { withAlpha } from '../theme/color';
import { space } from '../theme/measures';
import type { Theme } from '../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../theme/ThemeProvider';
import { AppIcon } from '../ui/text/AppIcon';
import { AppText } from '../ui/text/AppText';
import { AuthPage } from './page/AuthPage';

export function PrivacyScreen() {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { bottom } = useSafeAreaInsets();
  return (
    <AuthPage title={i18n.t('auth.privacy')}>
      <ScrollView
        style={styles.scroll}
        contentContainerStyle={[styles.content, { paddingBottom: space.huge + bottom }]}
      >
        <View style={styles.badge}>
          <AppIcon name="privacy-tip" size={32} color={theme.accent} />
        </View>
        <AppText style={styles.text}>{i18n.t('auth.privacyDesc')}</AppText>
      </ScrollView>
    </AuthPage>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    scroll: { width: '100%' },
    content: { alignItems: 'center', gap: space.huge, padding: space.huge },
    badge: {
      width: 72,
      height: 72,
      borderRadius: 36,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: withAlpha(theme.accent, 0x1a),
    },
    text: { fontSize: 14, lineHeight: 24, color: theme.textSecondary, textAlign: 'center' },
  });
