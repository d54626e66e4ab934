import type { ReactNode } from 'react';
import { buildConfig } from '../core/config/buildConfig';
import { createStore } from '../core/shapes/store';
import { useStore } from '../core/shapes/useStore';
import type { PanelDisplay } from '../panel/display/PanelDisplay';
import type { PanelPolicyProvider } from '../panel/policy/PanelPolicyProvider';

interface Frame {
  Display: typeof PanelDisplay;
  Policy: typeof PanelPolicyProvider;
}

const loaded = createStore<Frame | null>(null);

/** Only a wall panel calls it. The start-up run waits for it, so that the first screen can sleep. */
export async function loadPanelFrame(): Promise<void> {
  const [{ PanelDisplay: Display, preparePanelDisplay }, { PanelPolicyProvider: Policy }] =
    await Promise.all([
      import('../panel/display/PanelDisplay'),
      import('../panel/policy/PanelPolicyProvider'),
    ]);
  if (!loaded.getSnapshot()) loaded.publish({ Display, Policy });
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

/** Lets a wall panel show only what its policy allows. A phone shows everything. */
export function PanelAccess({ children }: { children: ReactNode }) {
  const frame = useStore(loaded);
  if (!buildConfig.extra.panel) return children;
  return frame ? <frame.Policy>{children}</frame.Policy> : null;
}
