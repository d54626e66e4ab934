import type { ReactNode } from 'react';
import { Platform, StyleSheet, Text, type TextProps } from 'react-native';
import { isRTL } from '../../i18n/direction';
import { getTextStyle } from '../../theme/styles';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { directionOfSentence } from './textDirection';

const RIGHT_TO_LEFT_MARK = '\u200F';
const LEFT_TO_RIGHT_MARK = '\u200E';

export function AppText({ style, children, ...rest }: TextProps) {
  const base = useThemedStyles(getTextStyle);
  const direction = directionOfSentence(plainText(children), isRTL());
  if (Platform.OS === 'web' || direction === 'auto') {
    return (
      <Text {...rest} style={[base, styles[direction], style]}>
        {children}
      </Text>
    );
  }
  // Android ignores `writingDirection` and goes by the first letter of each paragraph: a mark leads it.
  const mark = direction === 'rtl' ? RIGHT_TO_LEFT_MARK : LEFT_TO_RIGHT_MARK;
  return (
    <Text {...rest} style={[base, style]}>
      {mark}
      {typeof children === 'string' ? children.replaceAll('\n', `\n${mark}`) : children}
    </Text>
  );
}

function plainText(children: ReactNode): string {
  const parts = Array.isArray(children) ? children : [children];
  return parts.filter((part) => typeof part === 'string').join('');
}

const styles = StyleSheet.create({
  rtl: { writingDirection: 'rtl' },
  ltr: { writingDirection: 'ltr' },
  auto: {},
});
