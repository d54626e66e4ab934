import type { ImageStyle, StyleProp } from 'react-native';
import { AppImage, type AppImageSource } from './AppImage';

interface Props {
  uri?: string | null;
  source?: AppImageSource;
  size: number;
  borderColor?: string;
  borderWidth?: number;
  style?: StyleProp<ImageStyle>;
  accessibilityLabel?: string;
}

export function AppImageRounded({
  uri,
  source,
  size,
  borderColor,
  borderWidth,
  style,
  accessibilityLabel,
}: Props) {
  return (
    <AppImage
      source={source ?? { uri }}
      accessibilityLabel={accessibilityLabel}
      style={[{ width: size, height: size, borderRadius: size, borderColor, borderWidth }, style]}
    />
  );
}
