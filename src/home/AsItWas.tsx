import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAsOf } from '../ui/state/useAsOfText';

/** Pale while it shows how things were some time ago: a lamp that was on then may be off now. */
export function AsItWas({ children }: { children: ReactNode }) {
  const isEarlier = useAsOf() !== null;
  return <View style={[styles.content, isEarlier && styles.pale]}>{children}</View>;
}

const styles = StyleSheet.create({
  content: { flex: 1, width: '100%', alignItems: 'center' },
  pale: { opacity: 0.55 },
});
