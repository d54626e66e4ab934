import { type ComponentType, useEffect } from 'react';
import { createStore } from '../../core/shapes/store';
import { useStore } from '../../core/shapes/useStore';
import { afterFrame } from '../../platform/idle';

/**
 * A part whose code comes when it is first needed, once the screen around it shows. Until then nothing
 * stands in its place.
 */
export function lazyPart<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
): ComponentType<Props> {
  const store = createStore<{ Part: ComponentType<Props> } | null>(null);
  return function LazyPart(props: Props) {
    const loaded = useStore(store);
    useEffect(() => {
      if (store.getSnapshot()) return undefined;
      return afterFrame(() => {
        load().then(
          (Part) => store.publish({ Part }),
          // The next screen tries again.
          () => undefined,
        );
      });
    }, []);
    return loaded ? <loaded.Part {...props} /> : null;
  };
}
