import type { ReactElement } from 'react';
import { FailureBoundary } from '../FailureBoundary';

/** The layout of every screen: one that cannot be drawn leaves the others and the tab bar alone. */
export const keepRest = ({ children }: { children: ReactElement }) => (
  <FailureBoundary>{children}</FailureBoundary>
);
