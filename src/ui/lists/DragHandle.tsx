import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Sortable from 'react-native-sortables';

interface Props {
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** By this a row of `AppDraggableFlatList` is dragged. */
export function DragHandle({ children, style }: Props) {
  return <Sortable.Handle style={style}>{children}</Sortable.Handle>;
}
