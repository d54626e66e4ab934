import { type ComponentRef, type ReactNode, useRef, useState } from 'react';
import { KeyboardAvoidingView, StyleSheet, View } from 'react-native';

/** Ends where the keyboard begins, which is measured from the top of the window. */
export function AboveKeyboard({ children }: { children: ReactNode }) {
  const place = useRef<ComponentRef<typeof View>>(null);
  const [top, setTop] = useState(0);
  return (
    <View
      ref={place}
      onLayout={() => place.current?.measureInWindow((_x, y) => setTop(y))}
      style={styles.place}
    >
      <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={top} style={styles.fill}>
        {children}
      </KeyboardAvoidingView>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { flexGrow: 1, flexShrink: 1, width: '100%' },
  fill: { flexGrow: 1, flexShrink: 1 },
});
