import type { TextProps } from 'react-native';
import { AppText } from './AppText';
import { autoDirectionStyle, type DirectedText } from './textDirection';

interface Props extends TextProps {
  children?: DirectedText;
}

/** Text from outside, laid out by its own script. */
export function AutoDirectionText({ style, children, ...rest }: Props) {
  return (
    <AppText {...rest} style={[autoDirectionStyle(children), style]}>
      {children}
    </AppText>
  );
}
