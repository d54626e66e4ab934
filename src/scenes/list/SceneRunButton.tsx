import { StyleSheet, View } from 'react-native';
import { row } from '../../i18n/direction';
import { i18n } from '../../i18n/i18n';
import { withAlpha } from '../../theme/color';
import { font, radius, space, textSize, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppButtonSpinner } from '../../ui/buttons/AppButtonSpinner';
import { AppPressable } from '../../ui/buttons/AppPressable';
import { AppIcon } from '../../ui/text/AppIcon';
import { AppText } from '../../ui/text/AppText';
import type { SceneRunStatus } from './createSceneRun';

interface Props {
  status: SceneRunStatus;
  onPress: () => void;
}

export function SceneRunButton({ status, onPress }: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const label = i18n.t('scenes.manualRun');
  const isLeaving = status === 'requested';
  return (
    <AppPressable
      accessibilityLabel={label}
      busy={status !== null}
      onPress={onPress}
      style={[styles.button, status && styles.resting]}
    >
      <View style={styles.icon}>
        {isLeaving ? (
          <AppButtonSpinner />
        ) : (
          <AppIcon name="play-arrow" size={20} color={theme.accent} />
        )}
      </View>
      <AppText style={styles.label}>{label}</AppText>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    button: {
      minHeight: touchSize,
      paddingHorizontal: space.large,
      borderRadius: radius.medium,
      flexDirection: row(),
      alignItems: 'center',
      gap: space.tiny,
      backgroundColor: withAlpha(theme.accent, 0x18),
    },
    resting: { opacity: 0.5 },
    icon: { width: 20, height: 20, alignItems: 'center', justifyContent: 'center' },
    label: { fontSize: textSize.note, fontFamily: font.bold, color: theme.accent },
  });
