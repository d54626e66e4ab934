import { createContext, use, type ComponentType, type ReactNode } from 'react';
import { View, type StyleProp, type ViewStyle } from 'react-native';

interface Props {
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** What takes the finger in rows that can be dragged; nothing does in others. */
export const HandleContext = createContext<{ Handle: ComponentType<Props> }>({ Handle: View });

/** By this a row of `AppDraggableFlatList` is dragged. */
export function DragHandle(props: Props) {
  const rows = use(HandleContext);
  return <rows.Handle {...props} />;
}
