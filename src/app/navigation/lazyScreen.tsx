import type { ComponentType } from 'react';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { type Ahead, lazyPart } from '../../ui/state/lazyPart';
import { AppScreen } from '../../ui/surface/AppScreen';

export type LoadScreen = () => Promise<ComponentType>;

/** Stands for a screen whose code is loaded when it is first opened, or when the app is idle. */
export const lazyScreen = (load: LoadScreen, ahead: Ahead | null): ComponentType =>
  lazyPart(load, WaitingScreen, ahead);

function WaitingScreen({ onRetry }: { onRetry?: () => void }) {
  return (
    <AppScreen loading={!onRetry}>
      {onRetry ? <AppRequestState state="error" onRetry={onRetry} /> : null}
    </AppScreen>
  );
}
