import { useState } from 'react';
import { StyleSheet, TextInput, View, type TextInputProps, type ViewStyle } from 'react-native';
import { ltrLayout } from '../../../i18n/direction';
import { withAlpha } from '../../../theme/color';
import type { Theme } from '../../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { accessibilityProps } from '../../accessibility/accessibilityProps';
import { MotionView, type Motion } from '../../motion/MotionView';
import { AppText } from '../../text/AppText';
import { addedText, codeDigits } from './digitInput';

export interface AppCodeInputProps extends Pick<
  TextInputProps,
  'onSubmitEditing' | 'blurOnSubmit'
> {
  value?: string;
  onChange?: (code: string) => void;
  /** Called with every complete code, after `onChange`. */
  onFulfill?: (code: string) => void;
  length?: number;
  autoFocus?: boolean;
  editable?: boolean;
  error?: boolean;
  /** The code was found wrong: the next digit begins a new one, nothing has to be deleted. */
  refused?: boolean;
  accessibilityLabel: string;
}

/** One invisible input over a row of cells, so that autofill, paste and deletion work as usual. */
export function AppCodeInput({
  value = '',
  onChange,
  onFulfill,
  length = 6,
  autoFocus = false,
  editable = true,
  error = false,
  refused = false,
  accessibilityLabel,
  ...rest
}: AppCodeInputProps) {
  const styles = useThemedStyles(makeStyles);
  const [focused, setFocused] = useState(false);

  function changeText(text: string) {
    const startsAnew = refused && text.length > value.length;
    const code = codeDigits(startsAnew ? addedText(text, value) : text, length);
    onChange?.(code);
    if (code.length === length) onFulfill?.(code);
  }

  return (
    <View style={styles.block}>
      <View style={styles.cells} aria-hidden>
        {Array.from({ length }, (_, index) => (
          <Cell
            key={index}
            digit={value[index]}
            active={focused && index === Math.min(value.length, length - 1)}
            error={error}
            editable={editable}
          />
        ))}
      </View>
      <TextInput
        {...rest}
        {...accessibilityProps(undefined, { disabled: !editable, invalid: error })}
        aria-label={accessibilityLabel}
        value={value}
        onChangeText={changeText}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        autoFocus={autoFocus}
        editable={editable}
        maxLength={refused ? value.length + length : length}
        keyboardType="number-pad"
        textContentType="oneTimeCode"
        autoComplete="one-time-code"
        importantForAutofill="yes"
        caretHidden
        selectionColor="transparent"
        style={styles.input}
      />
    </View>
  );
}

interface CellProps {
  digit: string | undefined;
  /** Where the next digit goes; in a full code, its last cell. */
  active: boolean;
  error: boolean;
  editable: boolean;
}

function Cell({ digit, active, error, editable }: CellProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const look = cellLook(theme, { digit, active, error, editable });
  return (
    <View style={[styles.cell, look.frame]}>
      {digit ? (
        <AppText style={[styles.digit, { color: look.text }]}>{digit}</AppText>
      ) : active ? (
        <MotionView motion={blinking} style={styles.caret} />
      ) : null}
    </View>
  );
}

function cellLook(theme: Readonly<Theme>, { digit, active, error, editable }: CellProps) {
  const tinted = (color: string): ViewStyle => ({
    borderColor: color,
    backgroundColor: withAlpha(color, 0x0d),
  });
  if (!editable) {
    const frame: ViewStyle = { borderColor: theme.border, backgroundColor: theme.divider };
    return { frame, text: theme.textSecondary };
  }
  if (error) return { frame: tinted(theme.danger), text: theme.danger };
  if (active) return { frame: tinted(theme.accent), text: theme.textPrimary };
  return {
    frame: { borderColor: digit ? theme.textPrimary : theme.border },
    text: theme.textPrimary,
  };
}

const blinking: Motion = {
  animationName: { from: { opacity: 1 }, to: { opacity: 0 } },
  animationDuration: 480,
  animationDirection: 'alternate',
  animationIterationCount: 'infinite',
};

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    block: { width: '100%', marginVertical: 10 },
    // Digits are written from the left in both languages.
    cells: { ...ltrLayout, flexDirection: 'row', gap: 8 },
    cell: {
      flex: 1,
      minWidth: 0,
      minHeight: 56,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1.5,
      borderRadius: 12,
      backgroundColor: theme.surface,
    },
    digit: { fontSize: 22, lineHeight: 30, textAlign: 'center' },
    caret: {
      width: 1.5,
      height: 24,
      borderRadius: 1,
      backgroundColor: theme.accent,
    },
    input: {
      ...StyleSheet.absoluteFill,
      width: '100%',
      // Android neither fills in nor reads out what has no opacity at all.
      opacity: 0.01,
      color: 'transparent',
      fontSize: 1,
      textAlign: 'left',
    },
  });
