import type { ReactElement } from 'react';
import { ScreenBoundary } from '../ScreenBoundary';
import { ScreenLayer } from './ScreenLayer';

interface Layout {
  options: { title?: string };
  children: ReactElement;
}

/** The layout of every screen: one that cannot be drawn leaves the others and the tab bar alone. */
export const keepRest = ({ options, children }: Layout) => (
  <ScreenLayer title={options.title}>
    <ScreenBoundary>{children}</ScreenBoundary>
  </ScreenLayer>
);
