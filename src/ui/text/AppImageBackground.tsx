import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { AppImage, imageSource, type AppImageProps } from './AppImage';

interface Props extends Pick<AppImageProps, 'source' | 'contentFit' | 'onLoad' | 'onError'> {
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

export function AppImageBackground({ style, children, ...image }: Props) {
  if (imageSource(image.source) === null) return null;
  return (
    <View style={style}>
      <AppImage {...image} style={StyleSheet.absoluteFill} />
      {children}
    </View>
  );
}
