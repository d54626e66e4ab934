import type { TextStyle } from 'react-native';
import { directionForText, type DirectedText, type TextDirection } from '../../i18n/textDirection';

const STYLES: Record<TextDirection, TextStyle> = {
  rtl: { writingDirection: 'rtl', textAlign: 'right' },
  ltr: { writingDirection: 'ltr', textAlign: 'left' },
  auto: {},
};

/** For names and values from outside, which may be in either script whatever the app's language. */
export const autoDirectionStyle = (text: DirectedText) => STYLES[directionForText(text)];
