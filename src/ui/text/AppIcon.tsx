import type FontAwesome from '@expo/vector-icons/FontAwesome';
import type Fontisto from '@expo/vector-icons/Fontisto';
import Ionicons from '@expo/vector-icons/Ionicons';
import MaterialCommunityIcons from '@expo/vector-icons/MaterialCommunityIcons';
import MaterialIcons from '@expo/vector-icons/MaterialIcons';
import type fontAwesome5Glyphs from '@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps/FontAwesome5Free.json';
import { isLoaded } from 'expo-font';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { lazyPart } from '../state/lazyPart';
import { Letter, type LetterProps } from './Letter';
import type { GlyphProps, RareFamily } from './RareIcon';

/** Their fonts are loaded by the start-up run. */
const families = { MaterialIcons, MaterialCommunityIcons, Ionicons };

const RareIcon = lazyPart(
  () => import('./RareIcon').then((module) => module.RareIcon),
  () => null,
  false,
);

export type IconFamily = keyof typeof families | RareFamily;

/** The glyphs of all families, so that a misspelt one does not compile. */
export type IconName =
  | keyof typeof MaterialIcons.glyphMap
  | keyof typeof MaterialCommunityIcons.glyphMap
  | keyof typeof Ionicons.glyphMap
  | keyof typeof FontAwesome.glyphMap
  | keyof typeof Fontisto.glyphMap
  | keyof typeof fontAwesome5Glyphs;

export interface AppIconProps {
  name: IconName;
  size?: number;
  color?: string;
  type?: IconFamily;
  /** A ring around the glyph, in its colour. */
  border?: boolean;
  radius?: number;
}

/** A picture beside its meaning in words: screen readers pass over it. */
export function AppIcon({
  name,
  size = 12,
  color,
  type = 'MaterialIcons',
  border = false,
  radius = 1000,
}: AppIconProps) {
  const { theme } = useActiveTheme();
  const glyph = { name, size, color: color ?? theme.textSecondary };
  const icon = isRare(type) ? (
    <RareIcon type={type} {...glyph} />
  ) : (
    <Glyph type={type} {...glyph} />
  );
  if (!border) return icon;
  return (
    <View aria-hidden style={{ borderRadius: radius, borderWidth: 1, borderColor: glyph.color }}>
      {icon}
    </View>
  );
}

const isRare = (type: IconFamily): type is RareFamily => !(type in families);

/** A screen has dozens of icons, and one letter each is much less than what the packages draw. */
function Glyph({ type, name, ...look }: GlyphProps & { type: keyof typeof families }) {
  const family = families[type];
  const letters: Readonly<Record<string, string | number>> = family.glyphMap;
  const code = letters[name] ?? '?';
  const font = family.getFontFamily();
  const letter = typeof code === 'number' ? String.fromCodePoint(code) : code;
  const Sign = isLoaded(font) ? Letter : LateLetter;
  return <Sign {...look} letter={letter} font={font} load={family.loadFont} />;
}

/** The start-up run does not wait for ever: without its font a letter would show as a box. */
function LateLetter({ load, ...letter }: LetterProps & { load: () => Promise<void> }) {
  const [isThere, setIsThere] = useState(false);
  useEffect(() => {
    load().then(
      () => setIsThere(true),
      () => undefined,
    );
  }, [load]);
  return isThere ? <Letter {...letter} /> : null;
}
