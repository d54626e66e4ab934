import { StyleSheet, View } from 'react-native';
import { withAlpha } from '../../theme/color';
import { elevation } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { GlassView } from '../surface/GlassView';
import { AppIcon, type IconName } from '../text/AppIcon';
import { AppPressable, type AppPressableProps } from './AppPressable';

interface Props extends Omit<AppPressableProps, 'children' | 'pressedStyle'> {
  name?: IconName;
  size?: number;
  color?: string;
  /** Tints the glass. */
  color_bg?: string;
}

/** The one action of a screen, floating in its corner. `style` moves it. */
export function AppFab({ name = 'add', size = 28, color, color_bg, style, ...rest }: Props) {
  const { theme } = useActiveTheme();
  return (
    <AppPressable {...rest} pressedStyle={styles.pressed} style={[styles.button, style]}>
      <GlassView radius={28} border={false} style={StyleSheet.absoluteFill} />
      <View
        style={[
          styles.tint,
          {
            backgroundColor: withAlpha(color_bg ?? theme.accent, 0xe6),
            borderColor: theme.glassBorder,
          },
        ]}
      />
      {/* Without this view a browser draws the tint over the glyph. */}
      <View>
        <AppIcon name={name} size={size} color={color ?? theme.onAccent} />
      </View>
    </AppPressable>
  );
}

const styles = StyleSheet.create({
  button: {
    ...elevation.raised,
    position: 'absolute',
    bottom: 20,
    right: 20,
    width: 56,
    height: 56,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
  },
  pressed: { opacity: 0.85 },
  tint: {
    ...StyleSheet.absoluteFill,
    borderRadius: 28,
    borderWidth: StyleSheet.hairlineWidth,
    pointerEvents: 'none',
  },
});
