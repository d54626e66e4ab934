import { StyleSheet, View, type DimensionValue } from 'react-native';
import { row } from '../../i18n/direction';
import { withAlpha } from '../../theme/color';
import { space } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { AppPressable } from '../buttons/AppPressable';
import { AppIcon, type IconName } from '../text/AppIcon';
import { AppText } from '../text/AppText';

interface Props {
  title?: string;
  /** As people read it; empty when there is no value. */
  valueLabel: string;
  placeholder: string;
  iconName: IconName;
  width?: DimensionValue;
  expanded?: boolean;
  disabled?: boolean;
  invalid?: boolean;
  onPress: () => void;
  accessibilityHint?: string;
}

/** The row that shows a date or a time and opens its dialog. */
export function AppDateTimeFieldShell({
  title,
  valueLabel,
  placeholder,
  iconName,
  width = '100%',
  expanded = false,
  disabled = false,
  invalid = false,
  onPress,
  accessibilityHint,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const borderColor = invalid ? theme.danger : expanded ? theme.accent : theme.border;
  return (
    <AppPressable
      accessibilityLabel={[title, valueLabel || placeholder].filter(Boolean).join(', ')}
      accessibilityHint={accessibilityHint}
      accessibilityState={{ expanded, invalid }}
      disabled={disabled}
      onPress={onPress}
      pressedStyle={styles.pressed}
      style={[styles.row, { width, borderColor }, disabled && styles.disabled]}
    >
      <View style={styles.iconBox}>
        <AppIcon name={iconName} size={20} color={theme.accent} />
      </View>
      <View style={styles.texts}>
        {title ? (
          <AppText style={styles.title}>
            {/* With a blank, or the last word would be read as one with the value. */}
            {`${title} `}
          </AppText>
        ) : null}
        <AppText style={[styles.value, !valueLabel && styles.placeholder]}>
          {valueLabel || placeholder}
        </AppText>
      </View>
      <AppIcon name={expanded ? 'expand-less' : 'expand-more'} size={22} />
    </AppPressable>
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    row: {
      flexDirection: row(),
      alignItems: 'center',
      gap: space.medium,
      minHeight: 64,
      marginVertical: 10,
      paddingHorizontal: space.medium,
      paddingVertical: space.small,
      borderWidth: 1,
      borderRadius: 10,
      backgroundColor: theme.surface,
    },
    disabled: { opacity: 0.48 },
    pressed: { opacity: 0.72 },
    iconBox: {
      width: 40,
      height: 40,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 10,
      backgroundColor: withAlpha(theme.accent, 0x12),
    },
    texts: { flex: 1, minWidth: 0 },
    title: { color: theme.textSecondary, fontSize: 12, lineHeight: 18 },
    // Dates and times keep the order of their numbers in both languages.
    value: { lineHeight: 24, writingDirection: 'ltr' },
    placeholder: { color: theme.textSecondary },
  });
