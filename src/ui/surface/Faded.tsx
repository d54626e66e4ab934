import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';

interface Props {
  when: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** Pales what cannot be used now. A device that answers soon makes nothing flicker. */
export function Faded({ when, style, children }: Props) {
  return (
    <Animated.View
      style={[
        style,
        {
          opacity: when ? 0.5 : 1,
          transitionProperty: 'opacity',
          transitionDuration: 200,
          transitionDelay: when ? 400 : 0,
        },
      ]}
    >
      {children}
    </Animated.View>
  );
}
