import { type ComponentType, useEffect } from 'react';
import { insist } from '../../core/shapes/retry';
import { createStore } from '../../core/shapes/store';
import { useStore } from '../../core/shapes/useStore';
import { i18n } from '../../i18n/i18n';
import { whenIdle } from '../../platform/idle';
import { reloadApp } from '../../platform/reload';
import { isPageOutdated } from '../../platform/servedPage';

/** Milliseconds after which a part that somebody waits for is tried again by itself. */
const TRY_AGAIN = 5_000;

/** What to say of a part that could not be loaded, where the usual words do not fit, and the way on. */
interface PartFailure {
  title?: string;
  message?: string;
  retryLabel?: string;
  onRetry: () => void;
}

export interface WaitingProps {
  /** Absent while it loads. In a browser that is a request, which can fail. */
  failure?: PartFailure;
}

/** After which screen a part is fetched ahead: sign-in, home, a home with a floor plan, or after all. */
export type Ahead = 'signIn' | 'home' | 'floorPlan' | 'rest';

const parts: Record<Ahead, (() => Promise<void>)[]> = {
  signIn: [],
  home: [],
  floorPlan: [],
  rest: [],
};
const fetched = new Map<Ahead, Promise<void>>();

/** Stands for what is loaded when it is first needed, or before, once the app has nothing else to do. */
export function lazyPart<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  /** Null draws nothing while it loads, nor when that fails: it is tried again by itself. */
  Waiting: ComponentType<WaitingProps> | null,
  /** Null for what this edition may never show. */
  ahead: Ahead | null = 'rest',
): ComponentType<Props> {
  const store = createStore<{ Part: ComponentType<Props> } | 'loading' | 'failed' | 'outdated'>(
    'loading',
  );
  let running: Promise<void> | null = null;
  const start = (): Promise<void> => {
    if (typeof store.getSnapshot() !== 'object') store.publish('loading');
    return fetchPart();
  };
  const fetchPart = (): Promise<void> => {
    running ??= (Waiting ? load() : insist(load)).then(
      (Part) => store.publish({ Part }),
      async () => {
        const isOutdated = await isPageOutdated();
        running = null;
        store.publish(isOutdated ? 'outdated' : 'failed');
      },
    );
    return running;
  };
  if (ahead) parts[ahead].push(start);
  return function LazyPart(props: Props) {
    const state = useStore(store);
    useEffect(() => {
      // Fetching ahead may have failed: this is another try.
      if (typeof store.getSnapshot() !== 'object') void start();
    }, []);
    useEffect(() => {
      if (state !== 'failed') return undefined;
      const timer = setInterval(() => void fetchPart(), TRY_AGAIN);
      return () => clearInterval(timer);
    }, [state]);
    if (typeof state === 'object') return <state.Part {...props} />;
    if (!Waiting) return null;
    if (state === 'loading') return <Waiting />;
    return <Waiting failure={state === 'outdated' ? newPage() : { onRetry: () => void start() }} />;
  };
}

/** No other try would find the scripts of a page that the server has replaced. */
const newPage = (): PartFailure => ({
  title: i18n.t('requestState.outdatedTitle'),
  message: i18n.t('requestState.outdatedMessage'),
  retryLabel: i18n.t('requestState.reloadPage'),
  onRetry: () => void reloadApp('new-version'),
});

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
