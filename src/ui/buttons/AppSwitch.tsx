import { StyleSheet } from 'react-native';
import { legacyColors } from '../../theme/palettes';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { useReducedMotion } from '../accessibility/useReducedMotion';
import { MotionView } from '../motion/MotionView';
import { AppPressable, type AppPressableProps } from './AppPressable';

interface Props extends Pick<
  AppPressableProps,
  'accessibilityLabel' | 'accessibilityHint' | 'disabled' | 'style' | 'testID'
> {
  value?: boolean;
  /** Gets the opposite of `value`. The switch moves when it is given that, and not before. */
  onPress?: (next: boolean) => void;
  loading?: boolean;
}

// On is at the right in both languages. Counted from inside the track's border.
const OFF = 2;
const ON = 22;

/** Shows only with the high-contrast colours of a system, which take away the fills. */
const outline = { borderWidth: 1, borderColor: 'transparent' } as const;

const recolour = { transitionProperty: 'backgroundColor', transitionDuration: 200 } as const;
const slide = { transitionProperty: 'transform', transitionDuration: 200 } as const;

export function AppSwitch({
  value = false,
  onPress,
  disabled = false,
  loading = false,
  style,
  ...rest
}: Props) {
  const { theme } = useActiveTheme();
  const still = useReducedMotion();
  return (
    <AppPressable
      {...rest}
      role="switch"
      accessibilityState={{ checked: value }}
      disabled={disabled}
      busy={loading}
      onPress={() => onPress?.(!value)}
      style={[styles.target, (disabled || loading) && styles.inactive, style]}
    >
      <MotionView
        motion={still ? null : recolour}
        style={[styles.track, outline, { backgroundColor: value ? theme.accent : theme.border }]}
      >
        <MotionView
          motion={still ? null : slide}
          style={[
            styles.thumb,
            disabled
              ? { backgroundColor: theme.border, borderWidth: 1, borderColor: theme.textSecondary }
              : { backgroundColor: legacyColors.white, ...outline },
            { transform: [{ translateX: value ? ON : OFF }] },
          ]}
        />
      </MotionView>
    </AppPressable>
  );
}

const styles = StyleSheet.create({
  target: {
    minWidth: 50,
    minHeight: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
  },
  inactive: { opacity: 0.5 },
  track: { width: 50, height: 30, borderRadius: 15, direction: 'ltr', justifyContent: 'center' },
  thumb: {
    width: 24,
    height: 24,
    borderRadius: 12,
    boxShadow: '0 1px 1.5px rgba(0,0,0,0.2)',
  },
});
