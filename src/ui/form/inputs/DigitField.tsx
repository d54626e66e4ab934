import { useState } from 'react';
import { StyleSheet, TextInput, type StyleProp, type TextStyle } from 'react-native';
import { localizeDigits } from '../../../i18n/digits';
import { font, textSize, touchSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { accessibilityProps } from '../../accessibility/accessibilityProps';
import { inputLabel } from '../../accessibility/inputLabel';
import { codeDigits } from './digitInput';

interface Props {
  label: string;
  /** The id of the text that shows the label. */
  labelId: string;
  /** ASCII digits; shown in those of the language. */
  value: string;
  onChange: (digits: string) => void;
  length: number;
  invalid: boolean;
  disabled?: boolean;
  hint?: string;
  onFocus?: () => void;
  onBlur?: () => void;
  style?: StyleProp<TextStyle>;
}

/** A short number in the middle of its box, selected whole when it is entered. */
export function DigitField({
  label,
  labelId,
  value,
  onChange,
  length,
  invalid,
  disabled = false,
  hint,
  onFocus,
  onBlur,
  style,
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const [focused, setFocused] = useState(false);
  const color = invalid ? theme.danger : focused ? theme.accent : theme.border;
  return (
    <TextInput
      {...accessibilityProps(undefined, { invalid, disabled })}
      {...inputLabel(label, labelId)}
      accessibilityHint={hint}
      editable={!disabled}
      value={localizeDigits(value)}
      onChangeText={(text) => onChange(codeDigits(text, length))}
      keyboardType="number-pad"
      returnKeyType="done"
      autoComplete="off"
      maxLength={length}
      selectTextOnFocus
      selectionColor={theme.accent}
      onFocus={() => {
        setFocused(true);
        onFocus?.();
      }}
      onBlur={() => {
        setFocused(false);
        onBlur?.();
      }}
      style={[
        styles.field,
        { borderColor: color, boxShadow: focused ? `0 0 0 1px ${color}` : undefined },
        style,
      ]}
    />
  );
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    field: {
      minHeight: touchSize,
      paddingVertical: 6,
      paddingHorizontal: 8,
      borderWidth: 1,
      borderRadius: 10,
      backgroundColor: theme.surface,
      color: theme.textPrimary,
      fontFamily: font.regular,
      fontSize: textSize.title,
      textAlign: 'center',
      writingDirection: 'ltr',
      // The border shows the focus.
      outlineStyle: 'solid',
      outlineWidth: 0,
    },
  });
