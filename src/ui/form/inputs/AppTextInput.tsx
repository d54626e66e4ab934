import { useId, useState, type ReactNode, type Ref } from 'react';
import {
  StyleSheet,
  TextInput,
  View,
  type DimensionValue,
  type StyleProp,
  type TextInputInstance,
  type TextInputProps,
  type TextStyle,
  type ViewStyle,
} from 'react-native';
import { usePanelPolicy } from '../../../core/panel/panelContexts';
import { marginEnd, marginStart, row, select } from '../../../i18n/direction';
import { space, textSize, touchSize } from '../../../theme/measures';
import type { Theme } from '../../../theme/palettes';
import { getTextStyle } from '../../../theme/styles';
import { useActiveTheme, useThemedStyles } from '../../../theme/ThemeProvider';
import { accessibilityProps, type ControlState } from '../../accessibility/accessibilityProps';
import { inputLabel } from '../../accessibility/inputLabel';
import { AppIcon, type IconName } from '../../text/AppIcon';
import { AppText } from '../../text/AppText';
import { useLargeText } from '../../text/useLargeText';
import { FloatingLabel } from './FloatingLabel';

export interface AppTextInputProps extends Omit<TextInputProps, 'accessibilityState' | 'style'> {
  width?: DimensionValue;
  style?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
  iconName?: IconName;
  /** Floats above the text. Without it the placeholder does, and no hint shows in the empty input. */
  label?: string;
  /** A short text behind the input: a unit. */
  prefixLabel?: string;
  trailingAccessory?: ReactNode;
  /** Takes a line of its own where large text leaves no room for both. */
  wideAccessory?: ReactNode;
  accessibilityState?: ControlState;
  ref?: Ref<TextInputInstance>;
}

export function AppTextInput({
  width = '100%',
  style,
  inputStyle,
  iconName,
  label,
  placeholder,
  value,
  editable = true,
  prefixLabel,
  trailingAccessory,
  wideAccessory,
  accessibilityLabel,
  accessibilityHint,
  accessibilityState,
  onFocus,
  onBlur,
  onChangeText,
  ...rest
}: AppTextInputProps) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const { activity } = usePanelPolicy();
  const [hasFocus, setFocus] = useState(false);
  const focused = hasFocus && editable;
  const invalid = accessibilityState?.invalid;
  const title = label || placeholder;
  const titleId = useId();
  const hint = label ? placeholder : undefined;
  const large = useLargeText();
  const isLast = !prefixLabel && !trailingAccessory && (large || !wideAccessory);
  const floated = large || focused || Boolean(value);

  function changeText(text: string) {
    if (!editable) return;
    activity?.();
    onChangeText?.(text);
  }

  return (
    <View style={[styles.row, { width }, frameOf(theme, focused, invalid), style]}>
      {iconName && !large ? (
        <View style={styles.icon}>
          <AppIcon name={iconName} size={20} color={focused ? theme.accent : undefined} />
        </View>
      ) : null}
      <View
        style={[
          styles.column,
          (large || !iconName) && styles.columnAtEdge,
          isLast && styles.columnToEdge,
        ]}
      >
        {title && !large ? (
          <FloatingLabel id={titleId} text={title} floated={floated} focused={focused} />
        ) : null}
        {title && large ? (
          <AppText id={titleId} aria-hidden style={styles.label}>
            {title}
          </AppText>
        ) : null}
        <TextInput
          autoCorrect={false}
          {...rest}
          {...accessibilityProps(undefined, {
            ...accessibilityState,
            disabled: !editable || accessibilityState?.disabled,
          })}
          {...(title && !accessibilityLabel
            ? inputLabel(title, titleId)
            : { 'aria-label': accessibilityLabel })}
          accessibilityHint={accessibilityHint ?? hint}
          value={value}
          editable={editable}
          placeholder={floated ? hint : undefined}
          placeholderTextColor={theme.textSecondary}
          selectionColor={theme.accent}
          onFocus={(event) => {
            setFocus(true);
            onFocus?.(event);
          }}
          onBlur={(event) => {
            setFocus(false);
            onBlur?.(event);
          }}
          onChangeText={changeText}
          style={[
            styles.input,
            title && large ? styles.underLabel : null,
            !value && styles.empty,
            inputStyle,
          ]}
        />
      </View>
      {prefixLabel ? <AppText style={styles.unit}>{prefixLabel}</AppText> : null}
      {trailingAccessory}
      {wideAccessory ? <View style={large && styles.below}>{wideAccessory}</View> : null}
    </View>
  );
}

/** The ring doubles the line without moving what stands inside. */
function frameOf(theme: Readonly<Theme>, focused: boolean, invalid = false): ViewStyle {
  const color = invalid ? theme.danger : focused ? theme.accent : theme.border;
  return { borderColor: color, boxShadow: focused ? `0 0 0 1px ${color}` : undefined };
}

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    row: {
      flexDirection: row(),
      flexWrap: 'wrap',
      alignItems: 'center',
      marginVertical: 10,
      borderWidth: 1,
      borderRadius: 10,
      backgroundColor: theme.surface,
    },
    icon: { marginHorizontal: 10 },
    column: { flex: 1, minWidth: '50%' },
    columnAtEdge: marginStart(space.large),
    // Text in the other script begins at this side.
    columnToEdge: marginEnd(space.large),
    input: {
      ...getTextStyle(theme),
      width: '100%',
      minHeight: 52,
      paddingVertical: 15,
      paddingHorizontal: 0,
      // The frame shows the focus; a browser would draw a second one inside it.
      outlineStyle: 'solid',
      outlineWidth: 0,
    },
    // What is typed runs by its first letter. Without one a browser would go from left to right.
    empty: { writingDirection: select('rtl', 'ltr') },
    label: { marginTop: space.small, fontSize: textSize.small, color: theme.textSecondary },
    underLabel: { minHeight: touchSize, paddingVertical: space.small },
    below: { width: '100%' },
    unit: { color: theme.accent, ...marginStart(space.small), ...marginEnd(space.medium) },
  });
