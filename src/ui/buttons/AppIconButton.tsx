import { StyleSheet, View } from 'react-native';
import { touchSize } from '../../theme/measures';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppIcon, type IconFamily, type IconName } from '../text/AppIcon';
import { AppPressable, type AppPressableProps } from './AppPressable';

export interface AppIconButtonProps extends Omit<AppPressableProps, 'children'> {
  name: IconName;
  type?: IconFamily;
  size?: number;
  color?: string;
  /** A ring in the icon's colour, filled with `color_bg`. */
  border?: boolean;
  color_bg?: string;
  radius?: number;
}

export function AppIconButton({
  name,
  type,
  size = 30,
  color,
  border = false,
  color_bg,
  radius = touchSize / 2,
  style,
  disabled = false,
  busy = false,
  ...rest
}: AppIconButtonProps) {
  const { theme } = useActiveTheme();
  const tint = color ?? theme.accent;
  const ring = { borderWidth: 1, borderColor: tint, backgroundColor: color_bg ?? theme.surface };
  return (
    <View style={[styles.frame, style]}>
      <AppPressable
        focusColor={tint}
        // Another icon does something else, as "Pause" after "Play".
        purpose={name}
        {...rest}
        disabled={disabled}
        busy={busy}
        style={[
          styles.target,
          { borderRadius: radius },
          border && ring,
          (disabled || busy) && styles.disabled,
        ]}
      >
        <AppIcon name={name} type={type} size={size} color={tint} />
      </AppPressable>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {
    minWidth: touchSize,
    minHeight: touchSize,
    alignItems: 'center',
    justifyContent: 'center',
  },
  target: {
    width: touchSize,
    height: touchSize,
    alignItems: 'center',
    justifyContent: 'center',
  },
  disabled: { opacity: 0.4 },
});
