import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { textStart } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { font, space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppText } from '../../ui/text/AppText';

interface Props {
  online: boolean;
  /** For many controls side by side. */
  wide?: boolean;
  children: ReactNode;
}

/** What the dialog of a device shows, from the top to the bottom. */
export function DeviceDetails({ online, wide = false, children }: Props) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={[styles.content, wide && styles.wide]}>
      {children}
      {online ? null : <AppText style={styles.hint}>{i18n.t('home.deviceOfflineHint')}</AppText>}
    </View>
  );
}

export function SectionTitle({ children }: { children: string }) {
  const styles = useThemedStyles(makeStyles);
  return (
    <AppText role="heading" aria-level={3} style={styles.title}>
      {children}
    </AppText>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    content: { width: '100%', maxWidth: 620, gap: space.medium },
    wide: { maxWidth: 680 },
    title: { fontFamily: font.bold, fontSize: textSize.body, textAlign: textStart() },
    hint: { fontSize: textSize.small, color: theme.textSecondary, textAlign: 'center' },
  });
