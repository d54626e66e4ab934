import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';

/** The size of a view, null until it stands. Hand `onLayout` to it. */
export function useSize() {
  const [size, setSize] = useState<{ width: number; height: number } | null>(null);
  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => {
    const { width, height } = nativeEvent.layout;
    setSize((old) => (old?.width === width && old.height === height ? old : { width, height }));
  };
  return { size, onLayout };
}
