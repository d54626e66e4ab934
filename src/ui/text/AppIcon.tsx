import type FontAwesome from '@expo/vector-icons/FontAwesome';
import type Fontisto from '@expo/vector-icons/Fontisto';
import type fontAwesome5Glyphs from '@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps/FontAwesome5Free.json';
import { isLoaded, loadAsync } from 'expo-font';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { lazyPart } from '../state/lazyPart';
import { iconFonts, letters, type IconFamily as CommonFamily } from './iconFamilies';
import { Letter, type LetterProps } from './Letter';
import type { GlyphProps, RareFamily } from './RareIcon';

const RareIcon = lazyPart(() => import('./RareIcon').then((module) => module.RareIcon), null, null);

export type IconFamily = CommonFamily | RareFamily;

/** The glyphs of all families, so that a misspelt one does not compile. */
export type IconName =
  | { [Family in CommonFamily]: keyof (typeof letters)[Family] }[CommonFamily]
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

const isRare = (type: IconFamily): type is RareFamily => !(type in letters);

/** A screen has dozens of icons, and one letter each is much less than what the packages draw. */
function Glyph({ type, name, ...look }: GlyphProps & { type: CommonFamily }) {
  const codes: Readonly<Record<string, number>> = letters[type];
  const code = codes[name];
  const letter = code === undefined ? '?' : String.fromCodePoint(code);
  // As a rule the start of the app has loaded the font. `LateLetter` waits for one that is late.
  const Sign = isLoaded(type) ? Letter : LateLetter;
  return <Sign {...look} letter={letter} font={type} />;
}

/** The start-up run does not wait for ever: without its font a letter would show as a box. */
function LateLetter({ font, ...letter }: LetterProps & { font: CommonFamily }) {
  const [isThere, setIsThere] = useState(false);
  useEffect(() => {
    loadAsync({ [font]: iconFonts[font] }).then(
      () => setIsThere(true),
      () => undefined,
    );
  }, [font]);
  return isThere ? <Letter {...letter} font={font} /> : null;
}
