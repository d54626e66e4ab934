import { StyleSheet, View } from 'react-native';
import { useHomeAsOf } from '../../core/family/useLiveHome';
import { useFirstConnection } from '../../core/socket/useFirstConnection';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { joinParts } from '../../i18n/joinParts';
import { space, textSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { useAsOfText } from '../../ui/state/useAsOfText';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';

/** Says from when the home on the screen is, unless it is as it is shown. */
export function AsOfLine() {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const asOf = useAsOfText();
  return (
    asOf && (
      <View role="status" style={styles.line}>
        <AppIcon name="history" size={14} color={theme.textSecondary} />
        <AppText style={styles.label}>{asOf}</AppText>
      </View>
    )
  );
}

/** Whether the devices' reports arrive at once. */
export function ConnectionStatus({ isConnected }: { isConnected: boolean }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const isConnecting = useFirstConnection();
  const asOf = useAsOfText();
  const isKept = useHomeAsOf() !== null;
  if (asOf && (isKept || isConnecting)) return <AsOfLine />;
  // The line keeps its height until there is something to say.
  if (isConnecting) return <View style={styles.line} />;
  const color = isConnected ? theme.success : theme.danger;
  return (
    <View role="status" style={styles.line}>
      <View style={[styles.dot, { backgroundColor: color }]} />
      <AppText style={styles.label}>
        {isConnected
          ? i18n.t('home.connectionConnected')
          : joinParts(i18n.t('home.connectionOffline'), asOf)}
      </AppText>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    line: { minHeight: 18, flexDirection: row(), alignItems: 'center', gap: space.tiny + 1 },
    dot: { width: 7, height: 7, borderRadius: 4 },
    label: { fontSize: textSize.small, lineHeight: 18, color: theme.textSecondary },
  });
