import type { ReactNode } from 'react';
import { createStore } from '../core/shapes/store';
import { useStore } from '../core/shapes/useStore';
import type { PanelDisplay } from '../panel/display/PanelDisplay';

const loaded = createStore<{ Display: typeof PanelDisplay } | null>(null);

/** Only a wall panel calls it. The start-up run waits for it, so that the first screen can sleep. */
export async function loadPanelFrame(): Promise<void> {
  const { PanelDisplay: Display, preparePanelDisplay } =
    await import('../panel/display/PanelDisplay');
  if (!loaded.getSnapshot()) loaded.publish({ Display });
  await preparePanelDisplay();
}

/** What stands around everything on a wall panel, and nothing on a phone. */
export function PanelFrame({
  canSleep = false,
  children,
}: {
  canSleep?: boolean;
  children: ReactNode;
}) {
  const frame = useStore(loaded);
  return frame ? <frame.Display canSleep={canSleep}>{children}</frame.Display> : children;
}
