import { useIsFocused } from '@react-navigation/native';
import { Suspense, use, type ReactNode } from 'react';

const uncovered = new Promise<never>(() => undefined);

function Waiting({ isCovered, children }: { isCovered: boolean; children: ReactNode }) {
  if (isCovered) use(uncovered);
  return children;
}

/** A covered page has no height in a browser: the list would find room for all its rows, and draw them. */
export const Resting = ({ children }: { children: ReactNode }) => (
  <Suspense fallback={null}>
    <Waiting isCovered={!useIsFocused()}>{children}</Waiting>
  </Suspense>
);
