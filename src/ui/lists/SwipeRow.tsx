import { useImperativeHandle, useRef, type ReactNode, type Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import ReanimatedSwipeable, {
  type SwipeableMethods,
} from 'react-native-gesture-handler/ReanimatedSwipeable';
import { ltrLayout } from '../../i18n/direction';
import { swallowClick } from '../accessibility/swallowClick';

export interface SwipeRowMethods {
  /** Covers the row's actions again. */
  cloasSwipeable: () => void;
}

interface Props {
  children: ReactNode;
  /** Without them the row stays where it is. */
  renderRightActions?: () => ReactNode;
  ref?: Ref<SwipeRowMethods>;
}

/** What stands in a row can be swiped aside to uncover its actions. */
export function SwipeRow({ children, renderRightActions, ref }: Props) {
  const swipeable = useRef<SwipeableMethods>(null);
  useImperativeHandle(ref, () => ({ cloasSwipeable: () => swipeable.current?.close() }));
  const dragging = useRef(false);
  const startDrag = () => {
    dragging.current = true;
  };
  const endDrag = () => {
    if (dragging.current) swallowClick();
    dragging.current = false;
  };
  if (!renderRightActions) return children;
  return (
    // The swiped row flies off where the page runs from right to left.
    <View style={ltrLayout}>
      <ReanimatedSwipeable
        ref={swipeable}
        overshootRight={false}
        onSwipeableOpenStartDrag={startDrag}
        onSwipeableCloseStartDrag={startDrag}
        onSwipeableWillOpen={endDrag}
        onSwipeableWillClose={endDrag}
        renderRightActions={() => (
          // The keyboard reaches the actions without a swipe: they show as soon as one has the focus.
          <View
            onFocus={() => swipeable.current?.openRight()}
            onBlur={() => swipeable.current?.close()}
            style={styles.actions}
          >
            {renderRightActions()}
          </View>
        )}
      >
        {children}
      </ReanimatedSwipeable>
    </View>
  );
}

const styles = StyleSheet.create({ actions: { flexDirection: 'row' } });
