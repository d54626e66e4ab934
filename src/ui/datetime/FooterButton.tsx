import { StyleSheet } from 'react-native';
import { font, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../buttons/AppPressable';
import { AppText } from '../text/AppText';

interface Props {
  title: string;
  primary?: boolean;
  danger?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

export function FooterButton({
  title,
  primary = false,
  danger = false,
  disabled = false,
  onPress,
}: Props) {
  const styles = useThemedStyles(makeStyles);
  return (
    <AppPressable
      accessibilityLabel={title}
      disabled={disabled}
      onPress={onPress}
      style={[
        styles.button,
        primary && styles.primary,
        danger && styles.danger,
        disabled && styles.disabled,
      ]}
    >
      <AppText
        numberOfLines={1}
        style={[styles.title, primary && styles.primaryTitle, danger && styles.dangerTitle]}
      >
        {title}
      </AppText>
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    button: {
      flex: 1,
      minHeight: touchSize,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 8,
      borderWidth: 1,
      borderRadius: 10,
      borderColor: theme.border,
    },
    primary: { borderColor: theme.accent, backgroundColor: theme.accent },
    danger: { borderColor: theme.danger },
    disabled: { opacity: 0.45 },
    title: { textAlign: 'center' },
    primaryTitle: { color: theme.onAccent, fontFamily: font.bold },
    dangerTitle: { color: theme.danger },
  });
