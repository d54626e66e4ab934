import { View } from 'react-native';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { AppIcon, type AppIconProps } from './AppIcon';

interface Props extends Omit<AppIconProps, 'color'> {
  backgroundColor?: string;
  iconColor?: string;
}

/** A glyph cut out of a disc. */
export function AppOutlineIcon({ size = 40, backgroundColor, iconColor, ...icon }: Props) {
  const { theme } = useActiveTheme();
  return (
    <View
      style={{
        width: size,
        height: size,
        borderRadius: size / 2,
        alignItems: 'center',
        justifyContent: 'center',
        backgroundColor: backgroundColor ?? theme.textPrimary,
      }}
    >
      <AppIcon {...icon} size={size * 0.7} color={iconColor ?? theme.background} />
    </View>
  );
}
