import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHomeAsOf } from '../core/family/useLiveHome';

/** Pale while it shows what the last run left: a lamp that was on then may be off now. */
export function AsItWas({ children }: { children: ReactNode }) {
  const isEarlier = useHomeAsOf() !== null;
  return <View style={[styles.content, isEarlier && styles.pale]}>{children}</View>;
}

const styles = StyleSheet.create({
  content: { flex: 1, width: '100%', alignItems: 'center' },
  pale: { opacity: 0.55 },
});
