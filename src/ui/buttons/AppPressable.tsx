import { type ReactNode, type Ref, useState } from 'react';
import {
  Pressable,
  StyleSheet,
  type PressableInstance,
  type PressableProps,
  type Role,
  type StyleProp,
  type ViewStyle,
} from 'react-native';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { accessibilityProps, type ControlState } from '../accessibility/accessibilityProps';
import { controlKeys } from '../accessibility/controlKeys';
import { useFocusRing } from '../accessibility/useFocusRing';
import { useHeldFocus } from '../accessibility/useHeldFocus';
import { webFocusStyle } from '../accessibility/webFocusStyle';
import { useTap } from './useTap';

export interface AppPressableProps extends Omit<
  PressableProps,
  'accessibilityLabel' | 'accessibilityState' | 'children' | 'disabled' | 'role' | 'style'
> {
  /** What a screen reader says. Every control needs one; an empty one leaves it to the words inside. */
  accessibilityLabel: string;
  accessibilityState?: Omit<ControlState, 'busy'>;
  role?: Role;
  /** Names what it does, where that changes: the second tap of a double one still means the first. */
  purpose?: string;
  disabled?: boolean;
  /** What it was pressed for is under way: it keeps the focus, and takes no further press. */
  busy?: boolean;
  style?: StyleProp<ViewStyle>;
  pressedStyle?: StyleProp<ViewStyle>;
  /** Draws the keyboard's focus inside, where the surroundings would cut it off. */
  insetFocus?: boolean;
  focusColor?: string;
  children?: ReactNode;
  ref?: Ref<PressableInstance>;
}

/** What every control of the app is pressed through: label, state, focus and pressed look in one. */
export function AppPressable({
  accessibilityLabel,
  accessibilityState,
  role = 'button',
  purpose,
  disabled = false,
  busy = false,
  style,
  pressedStyle = styles.pressed,
  insetFocus = false,
  focusColor,
  onFocus,
  onBlur,
  onPressIn,
  onPress,
  onLongPress,
  ref,
  ...rest
}: AppPressableProps) {
  const { theme } = useActiveTheme();
  const looksDisabled = disabled || accessibilityState?.disabled === true;
  const { isHeld, setHasFocus, ...held } = useHeldFocus({ busy, disabled: looksDisabled, ref });
  const isOut = disabled && !isHeld;
  const { focused, focusProps } = useFocusRing(isOut);
  const ring = focusProps('control1');
  const tap = useTap(purpose);
  const [isMeant, setMeant] = useState(true);
  const isOpen = !busy && !disabled;
  return (
    <Pressable
      {...rest}
      {...held}
      {...accessibilityProps(role, {
        ...accessibilityState,
        busy: busy || undefined,
        disabled: looksDisabled && !isHeld,
      })}
      {...controlKeys(role)}
      role={role}
      aria-label={accessibilityLabel || undefined}
      // A "false" would tell a browser that a control which only looks disabled is not.
      disabled={isOut || undefined}
      focusable={!isOut}
      onStartShouldSetResponderCapture={isOut ? tap.finds : undefined}
      onPressIn={(event) => {
        const counts = tap.begins(event) && isOpen;
        setMeant(counts);
        if (counts) onPressIn?.(event);
      }}
      onPress={(event) => {
        if (tap.ends(event) && isOpen) onPress?.(event);
      }}
      onLongPress={
        onLongPress &&
        ((event) => {
          if (tap.ends(event) && isOpen) onLongPress(event);
        })
      }
      onFocus={(event) => {
        setHasFocus(true);
        ring.onFocus(event);
        onFocus?.(event);
      }}
      onBlur={(event) => {
        setHasFocus(false);
        ring.onBlur();
        onBlur?.(event);
      }}
      style={({ pressed }) => [
        style,
        pressed && isMeant && pressedStyle,
        webFocusStyle(focusColor ?? theme.accent, focused, insetFocus),
      ]}
    />
  );
}

const styles = StyleSheet.create({ pressed: { opacity: 0.65 } });
