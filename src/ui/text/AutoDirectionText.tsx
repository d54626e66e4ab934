import { Text, type TextProps } from 'react-native';
import type { DirectedText } from '../../i18n/textDirection';
import { getTextStyle } from '../../theme/styles';
import { useThemedStyles } from '../../theme/ThemeProvider';
import { autoDirectionStyle } from './textDirection';

interface Props extends TextProps {
  children?: DirectedText;
}

/** Text from outside, laid out by its own script. */
export function AutoDirectionText({ style, children, ...rest }: Props) {
  const base = useThemedStyles(getTextStyle);
  return (
    <Text {...rest} style={[base, autoDirectionStyle(children), style]}>
      {children}
    </Text>
  );
}
