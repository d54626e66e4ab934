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
import { webFocusStyle } from '../accessibility/webFocusStyle';
import { useTap } from './useTap';

export interface AppPressableProps extends Omit<
  PressableProps,
  'accessibilityLabel' | 'accessibilityState' | 'children' | 'disabled' | 'role' | 'style'
> {
  /** What a screen reader says. Every control needs one; an empty one leaves it to the words inside. */
  accessibilityLabel: string;
  accessibilityState?: ControlState;
  role?: Role;
  disabled?: boolean;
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
  disabled = false,
  style,
  pressedStyle = styles.pressed,
  insetFocus = false,
  focusColor,
  onFocus,
  onBlur,
  onPressIn,
  onPress,
  onLongPress,
  ...rest
}: AppPressableProps) {
  const { theme } = useActiveTheme();
  const { focused, focusProps } = useFocusRing(disabled);
  const ring = focusProps('control1');
  const tap = useTap();
  const [isMeant, setMeant] = useState(true);
  return (
    <Pressable
      {...rest}
      {...accessibilityProps(role, {
        ...accessibilityState,
        disabled: disabled || accessibilityState?.disabled,
      })}
      {...controlKeys(role)}
      role={role}
      aria-label={accessibilityLabel || undefined}
      // A "false" would tell a browser that a control which only looks disabled is not.
      disabled={disabled || undefined}
      focusable={!disabled}
      onPressIn={(event) => {
        const counts = tap.begins(event);
        setMeant(counts);
        if (counts) onPressIn?.(event);
      }}
      onPress={(event) => {
        if (tap.ends(event)) onPress?.(event);
      }}
      onLongPress={
        onLongPress &&
        ((event) => {
          if (tap.ends(event)) onLongPress(event);
        })
      }
      onFocus={(event) => {
        ring.onFocus(event);
        onFocus?.(event);
      }}
      onBlur={(event) => {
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
