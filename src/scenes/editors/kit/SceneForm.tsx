import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { row } from '../../../i18n/direction';
import { i18n } from '../../../i18n/i18n';
import { radius, space, textSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { AppButton } from '../../../ui/buttons/AppButton';
import { AppIcon, type IconName } from '../../../ui/text/AppIcon';
import { AppText } from '../../../ui/text/AppText';

interface Props {
  children?: ReactNode;
  instructions?: string;
  /** What the choice means, in words. */
  summary?: string;
  /** Null or false while there is nothing to accept: the device has lost its outputs, or a choice is missing. */
  onAccept: (() => void) | null | false;
}

/** The questions of a form, what the answers mean, and the way to accept them. */
export function SceneForm({ children, instructions, summary, onAccept }: Props) {
  const styles = useThemedStyles(makeStyles);
  return (
    <View style={styles.form}>
      {children}
      {instructions || summary ? (
        <View style={styles.help}>
          <Line icon="info-outline" text={instructions} />
          <Line icon="play-circle-outline" text={summary} isStrong />
        </View>
      ) : null}
      <AppButton
        title={i18n.t('public.accept')}
        disabled={!onAccept}
        onPress={() => onAccept && onAccept()}
        style={styles.accept}
      />
    </View>
  );
}

function Line({ icon, text, isStrong }: { icon: IconName; text?: string; isStrong?: boolean }) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  if (!text) return null;
  const color = isStrong ? theme.accent : theme.textSecondary;
  return (
    <View style={styles.line}>
      <AppIcon name={icon} size={16} color={color} />
      <AppText style={[styles.text, { color }]}>{text}</AppText>
    </View>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    form: { width: '100%', gap: space.large },
    help: {
      gap: space.small,
      padding: space.medium,
      borderRadius: radius.medium,
      backgroundColor: theme.background,
    },
    line: { flexDirection: row(), alignItems: 'center', gap: space.small },
    text: { flex: 1, fontSize: textSize.note, lineHeight: 20 },
    accept: { marginVertical: 0 },
  });
