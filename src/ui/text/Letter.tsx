import { StyleSheet, Text } from 'react-native';

export interface LetterProps {
  letter: string;
  font: string;
  size: number;
  color: string;
}

/** One sign of a font whose letters are pictures. */
export function Letter({ letter, font, size, color }: LetterProps) {
  return (
    <Text
      aria-hidden
      allowFontScaling={false}
      selectable={false}
      style={[styles.letter, { fontFamily: font, fontSize: size, color }]}
    >
      {letter}
    </Text>
  );
}

const styles = StyleSheet.create({
  letter: { flexShrink: 0, fontWeight: 'normal', fontStyle: 'normal' },
});
