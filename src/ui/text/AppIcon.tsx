import FontAwesome from '@expo/vector-icons/FontAwesome';
import FontAwesome5 from '@expo/vector-icons/FontAwesome5';
import Fontisto from '@expo/vector-icons/Fontisto';
import Ionicons from '@expo/vector-icons/Ionicons';
import MaterialCommunityIcons from '@expo/vector-icons/MaterialCommunityIcons';
import MaterialIcons from '@expo/vector-icons/MaterialIcons';
import type fontAwesome5Glyphs from '@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps/FontAwesome5Free.json';
import type { ComponentType } from 'react';
import { View, type StyleProp, type TextStyle } from 'react-native';
import { useActiveTheme } from '../../theme/ThemeProvider';

interface GlyphProps {
  name: string;
  size?: number;
  color?: string;
  style?: StyleProp<TextStyle>;
}

const families = {
  MaterialIcons,
  MaterialCommunityIcons,
  Ionicons,
  FontAwesome,
  FontAwesome5,
  Fontisto,
};

export type IconFamily = keyof typeof families;

/** The glyphs of all families, so that a misspelt one does not compile. */
export type IconName =
  | keyof typeof MaterialIcons.glyphMap
  | keyof typeof MaterialCommunityIcons.glyphMap
  | keyof typeof Ionicons.glyphMap
  | keyof typeof FontAwesome.glyphMap
  | keyof typeof Fontisto.glyphMap
  | keyof typeof fontAwesome5Glyphs;

export interface AppIconProps extends Omit<GlyphProps, 'name'> {
  name: IconName;
  type?: IconFamily;
  /** A ring around the glyph, in its colour. */
  border?: boolean;
  radius?: number;
}

/** A picture beside its meaning in words: screen readers pass over it. */
export function AppIcon({
  name,
  size,
  color,
  type = 'MaterialIcons',
  style,
  border = false,
  radius = 1000,
}: AppIconProps) {
  const { theme } = useActiveTheme();
  const tint = color ?? theme.textSecondary;
  const Glyph: ComponentType<GlyphProps> = families[type];
  return (
    <View aria-hidden style={border && { borderRadius: radius, borderWidth: 1, borderColor: tint }}>
      <Glyph name={name} size={size} color={tint} style={style} />
    </View>
  );
}
