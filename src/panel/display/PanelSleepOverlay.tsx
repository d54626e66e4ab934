import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { inertProps } from '../../ui/accessibility/inertProps';
import { useTap } from '../../ui/buttons/useTap';
import { ScreenSaver } from './ScreenSaver';

interface Props {
  sleeping: boolean;
  /** Somebody is there: they touched the panel, or woke it. */
  onInteraction: () => void;
  children: ReactNode;
}

/** Lays the clock over everything while the panel sleeps. What wakes it does nothing else. */
export function PanelSleepOverlay({ sleeping, onInteraction, children }: Props) {
  const tap = useTap();
  return (
    <View style={styles.frame}>
      <View
        {...inertProps(sleeping)}
        style={styles.frame}
        onStartShouldSetResponderCapture={() => {
          onInteraction();
          return false;
        }}
        onKeyDown={onInteraction}
      >
        {children}
      </View>
      {sleeping ? (
        <View
          style={styles.layer}
          onStartShouldSetResponderCapture={() => true}
          onResponderRelease={(event) => {
            tap.ends(event);
            onInteraction();
          }}
          onResponderTerminate={onInteraction}
          // A browser would click what lies below as soon as the layer has gone.
          onTouchEnd={preventDefault}
          onKeyDown={preventDefault}
          onKeyUp={onInteraction}
        >
          <ScreenSaver onWake={onInteraction} />
        </View>
      ) : null}
    </View>
  );
}

const preventDefault = (event: { preventDefault: () => void }) => event.preventDefault();

const styles = StyleSheet.create({
  frame: { flex: 1 },
  layer: { ...StyleSheet.absoluteFill, zIndex: 1000 },
});
