import type { ComponentType } from 'react';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { type Ahead, lazyPart, type WaitingProps } from '../../ui/state/lazyPart';
import { AppScreen } from '../../ui/surface/AppScreen';

export type LoadScreen = () => Promise<ComponentType>;

/** Stands for a screen whose code is loaded when it is first opened, or when the app is idle. */
export const lazyScreen = (load: LoadScreen, ahead: Ahead | null): ComponentType =>
  lazyPart(load, WaitingScreen, ahead);

function WaitingScreen({ failure }: WaitingProps) {
  return (
    <AppScreen loading={!failure}>
      {failure ? <AppRequestState state="error" {...failure} /> : null}
    </AppScreen>
  );
}
