import { Text, type TextProps } from 'react-native';
import { getTextStyle } from '../../theme/styles';
import { useThemedStyles } from '../../theme/ThemeProvider';

/** Runs by its first letter, as every text does unless a style says otherwise. */
export function AppText({ style, ...rest }: TextProps) {
  const base = useThemedStyles(getTextStyle);
  return <Text {...rest} style={[base, style]} />;
}
