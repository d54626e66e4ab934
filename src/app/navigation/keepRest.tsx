import type { ReactElement } from 'react';
import { ScreenBoundary } from '../ScreenBoundary';

/** The layout of every screen: one that cannot be drawn leaves the others and the tab bar alone. */
export const keepRest = ({ children }: { children: ReactElement }) => (
  <ScreenBoundary>{children}</ScreenBoundary>
);
