import { useState, type ReactNode } from 'react';
import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';
import { radius } from '../../theme/measures';
import type { Theme } from '../../theme/palettes';
import { useActiveTheme, useThemedStyles } from '../../theme/ThemeProvider';
import { useReducedMotion } from '../../ui/accessibility/useReducedMotion';
import { AppPressable, type AppPressableProps } from '../../ui/buttons/AppPressable';
import { MotionView, type Motion } from '../../ui/motion/MotionView';

interface Props extends Omit<AppPressableProps, 'children' | 'style' | 'pressedStyle'> {
  /** The device is in the state that the tile stands for. */
  active: boolean;
  failed: boolean;
  faded?: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** What every control of a device is pressed through: its look when on, failed, faded and pressed. */
export function DeviceTileSurface({
  active,
  failed,
  faded = false,
  style,
  children,
  onPressIn,
  onPressOut,
  ...control
}: Props) {
  const { theme } = useActiveTheme();
  const styles = useThemedStyles(makeStyles);
  const still = useReducedMotion();
  const [isDown, setIsDown] = useState(false);
  const rest = active ? 1.02 : 1;
  return (
    <MotionView
      motion={still ? null : isDown ? press : release}
      style={[
        styles.tile,
        active && styles.active,
        failed && styles.failed,
        faded && styles.faded,
        { transform: [{ scale: isDown ? 0.97 : rest }] },
      ]}
    >
      <AppPressable
        {...control}
        insetFocus
        focusColor={active ? theme.onAccent : theme.accent}
        pressedStyle={null}
        onPressIn={(event) => {
          setIsDown(true);
          onPressIn?.(event);
        }}
        onPressOut={(event) => {
          setIsDown(false);
          onPressOut?.(event);
        }}
        style={[styles.target, style]}
      >
        {children}
      </AppPressable>
    </MotionView>
  );
}

const release: Motion = {
  transitionProperty: ['transform', 'opacity'],
  transitionDuration: [180, 200],
};
const press: Motion = { ...release, transitionDuration: [0, 200] };

const makeStyles = (theme: Readonly<Theme>) =>
  StyleSheet.create({
    tile: {
      flexGrow: 1,
      borderWidth: 1.5,
      borderColor: 'transparent',
      borderRadius: radius.medium,
      backgroundColor: theme.background,
    },
    // Lit all over, so that a lamp that is on can be told from across the room.
    active: { borderColor: theme.accent, backgroundColor: theme.accent },
    failed: { borderColor: theme.danger },
    faded: { opacity: 0.55 },
    target: { flexGrow: 1, borderRadius: radius.medium - 1.5 },
  });
