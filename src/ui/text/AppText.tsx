import { Text, type TextProps } from 'react-native';
import { getTextStyle } from '../../theme/styles';
import { useThemedStyles } from '../../theme/ThemeProvider';

export function AppText({ style, ...rest }: TextProps) {
  const base = useThemedStyles(getTextStyle);
  return <Text {...rest} style={[base, style]} />;
}
