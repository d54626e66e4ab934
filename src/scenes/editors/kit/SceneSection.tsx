import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useThemedStyles } from '../../../theme/ThemeProvider';
import { AppText } from '../../../ui/text/AppText';

/** One question of a form. */
export function SceneSection({ title, children }: { title?: string; children: ReactNode }) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.section}>
      {title ? <AppText style={styles.title}>{title}</AppText> : null}
      {children}
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    section: { width: '100%', gap: space.small },
    title: { fontSize: textSize.note, lineHeight: 20, color: theme.textSecondary },
  });
