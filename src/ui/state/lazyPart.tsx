import { type ComponentType, useEffect } from 'react';
import { createStore } from '../../core/shapes/store';
import { useStore } from '../../core/shapes/useStore';
import { whenIdle } from '../../platform/idle';

interface WaitingProps {
  /** Absent while it loads. In a browser that is a request, which can fail. */
  onRetry?: () => void;
}

/** What is opened next from the sign-in, from the home, and after that. */
export type Ahead = 'signIn' | 'home' | 'rest';

const parts: Record<Ahead, (() => Promise<void>)[]> = { signIn: [], home: [], rest: [] };
const fetched = new Map<Ahead, Promise<void>>();

/** Stands for what is loaded when it is first needed, or before, once the app has nothing else to do. */
export function lazyPart<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  Waiting: ComponentType<WaitingProps>,
  /** Null for what this edition may never show. */
  ahead: Ahead | null = 'rest',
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
  if (ahead) parts[ahead].push(start);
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

async function fetchAll(ahead: Ahead): Promise<void> {
  for (const start of parts[ahead]) {
    await whenIdle();
    await start();
  }
}

/** Loads one part after the other, so that no first press waits for one. */
export function fetchAhead(ahead: Ahead): Promise<void> {
  const running = fetched.get(ahead) ?? fetchAll(ahead);
  fetched.set(ahead, running);
  return running;
}
