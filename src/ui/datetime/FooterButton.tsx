import { StyleSheet } from 'react-native';
import { font, touchSize } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../buttons/AppPressable';
import { AppText } from '../text/AppText';
import { useLargeText } from '../text/useLargeText';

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
  const large = useLargeText();
  return (
    <AppPressable
      accessibilityLabel={title}
      disabled={disabled}
      onPress={onPress}
      style={[
        styles.button,
        large && styles.asWideAsItsWords,
        primary && styles.primary,
        danger && styles.danger,
        disabled && styles.disabled,
      ]}
    >
      <AppText style={[styles.title, primary && styles.primaryTitle, danger && styles.dangerTitle]}>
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
    asWideAsItsWords: { flexBasis: 'auto' },
    primary: { borderColor: theme.accent, backgroundColor: theme.accent },
    danger: { borderColor: theme.danger },
    disabled: { opacity: 0.45 },
    title: { textAlign: 'center' },
    primaryTitle: { color: theme.onAccent, fontFamily: font.bold },
    dangerTitle: { color: theme.dangerText },
  });
