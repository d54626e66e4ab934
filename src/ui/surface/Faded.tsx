import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { MotionView, type Motion } from '../motion/MotionView';

interface Props {
  when: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

const brighten: Motion = { transitionProperty: 'opacity', transitionDuration: 200 };
// A device that answers soon makes nothing flicker.
const pale: Motion = { ...brighten, transitionDelay: 400 };

/** Pales what cannot be used now. */
export function Faded({ when, style, children }: Props) {
  return (
    <MotionView motion={when ? pale : brighten} style={[style, { opacity: when ? 0.5 : 1 }]}>
      {children}
    </MotionView>
  );
}
