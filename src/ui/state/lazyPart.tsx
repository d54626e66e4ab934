import { type ComponentType, useEffect } from 'react';
import { createStore } from '../../core/shapes/store';
import { useStore } from '../../core/shapes/useStore';
import { whenIdle } from '../../platform/idle';

interface WaitingProps {
  /** Absent while it loads. In a browser that is a request, which can fail. */
  onRetry?: () => void;
}

const parts: (() => Promise<void>)[] = [];
let isFetching = false;

/** Stands for what is loaded when it is first needed, or before, once the app has nothing else to do. */
export function lazyPart<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  Waiting: ComponentType<WaitingProps>,
  /** False for what this edition may never show. */
  isAhead = true,
): ComponentType<Props> {
  const store = createStore<{ Part: ComponentType<Props> } | 'loading' | 'failed'>('loading');
  let running: Promise<void> | null = null;
  const start = (): Promise<void> => {
    if (store.getSnapshot() === 'failed') store.publish('loading');
    running ??= load().then(
      (Part) => store.publish({ Part }),
      () => {
        running = null;
        store.publish('failed');
      },
    );
    return running;
  };
  if (isAhead) parts.push(start);
  return function LazyPart(props: Props) {
    const state = useStore(store);
    useEffect(() => {
      // Fetched ahead in vain, it may be there now.
      if (typeof store.getSnapshot() !== 'object') void start();
    }, []);
    if (typeof state === 'object') return <state.Part {...props} />;
    return <Waiting onRetry={state === 'failed' ? () => void start() : undefined} />;
  };
}

/** Loads one part after the other, so that no first press waits for one. Call it from the first screen. */
export async function fetchAhead(): Promise<void> {
  if (isFetching) return;
  isFetching = true;
  for (const start of parts) {
    await whenIdle();
    await start();
  }
}

export function useFetchAhead(): void {
  useEffect(() => void fetchAhead(), []);
}
