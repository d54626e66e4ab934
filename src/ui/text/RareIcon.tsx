import FontAwesome from '@expo/vector-icons/FontAwesome';
import FontAwesome5 from '@expo/vector-icons/FontAwesome5';
import Fontisto from '@expo/vector-icons/Fontisto';
import type { ComponentType } from 'react';

export interface GlyphProps {
  name: string;
  size: number;
  color: string;
}

const families = { FontAwesome, FontAwesome5, Fontisto };

export type RareFamily = keyof typeof families;

/** An icon of a family that is little used: these and their fonts load when one is first drawn. */
export function RareIcon({ type, ...glyph }: GlyphProps & { type: RareFamily }) {
  const Glyph: ComponentType<GlyphProps> = families[type];
  return <Glyph {...glyph} />;
}
