import { memo, useEffect, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { afterFrame } from '../platform/idle';

interface Props {
  name: string;
  children: ReactNode;
}

/** Shows one view at a time. The last one is taken down once the next is on the screen. */
export function OneView({ name, children }: Props) {
  const [last, setLast] = useState(name);
  useEffect(() => (last === name ? undefined : afterFrame(() => setLast(name))), [last, name]);
  return Array.from(new Set([last, name]), (each) => {
    const isLeaving = each !== name;
    return (
      <View
        key={each}
        aria-hidden={isLeaving || undefined}
        style={[styles.view, isLeaving && styles.leaving]}
      >
        <Still isLeaving={isLeaving}>{children}</Still>
      </View>
    );
  });
}

/** Keeps what it showed last while it leaves. */
const Still = memo(
  ({ children }: { isLeaving: boolean; children: ReactNode }) => children,
  (_, { isLeaving }) => isLeaving,
);

const styles = StyleSheet.create({
  view: { flex: 1, width: '100%', alignItems: 'center' },
  // As large as it was, or a list in it would lay out its rows anew.
  leaving: { ...StyleSheet.absoluteFill, opacity: 0 },
});
