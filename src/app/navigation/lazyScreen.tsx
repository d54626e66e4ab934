import { type ComponentType, useEffect } from 'react';
import { createStore } from '../../core/shapes/store';
import { useStore } from '../../core/shapes/useStore';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { AppScreen } from '../../ui/surface/AppScreen';

export type LoadScreen = () => Promise<ComponentType>;

type State = { Screen: ComponentType } | 'loading' | 'failed';

/**
 * Stands for a screen whose code is loaded when it is first opened. In a browser that is a request,
 * which can fail and be tried again.
 */
export function lazyScreen(load: LoadScreen): ComponentType {
  const store = createStore<State>('loading');
  const start = () => {
    if (store.getSnapshot() === 'failed') store.publish('loading');
    load().then(
      (Screen) => store.publish({ Screen }),
      () => store.publish('failed'),
    );
  };
  return function LazyScreen() {
    const state = useStore(store);
    useEffect(() => {
      if (store.getSnapshot() === 'loading') start();
    }, []);
    if (typeof state === 'object') return <state.Screen />;
    return (
      <AppScreen loading={state === 'loading'}>
        {state === 'failed' ? <AppRequestState state="error" onRetry={start} /> : null}
      </AppScreen>
    );
  };
}
