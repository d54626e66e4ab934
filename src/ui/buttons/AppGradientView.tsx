import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';

/** The faint sheen of a button, laid over its colour. */
export function AppGradientView({
  style,
  children,
}: {
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}) {
  return <View style={[styles.gradient, style]}>{children}</View>;
}

const styles = StyleSheet.create({
  gradient: {
    width: '100%',
    alignItems: 'center',
    justifyContent: 'center',
    backgroundImage: 'linear-gradient(to top right, rgba(255,255,255,0.15), transparent)',
  },
});
