import { useEffect, type ReactNode } from 'react';
import { buildConfig } from '../core/config/buildConfig';
import { reopenApp } from '../platform/reload';
import { FailureBoundary } from '../ui/state/FailureBoundary';
import { PanelFrame } from './PanelFrame';
import { ProblemScreen } from './startup/StartupStateScreen';

/** Milliseconds after which a wall panel, which has nobody to press the button, restarts by itself. */
const PANEL_PATIENCE = 60_000;

const PROBLEM = {
  icon: 'error-outline',
  title: 'startup.screenErrorTitle',
  message: 'startup.screenErrorMessage',
} as const;

const restart = () => void reopenApp();

/** A screen that cannot be drawn would take everything else with it, and leave a white page. */
export const ScreenBoundary = ({ children }: { children: ReactNode }) => (
  <FailureBoundary fallback={<FailedScreen />}>{children}</FailureBoundary>
);

function FailedScreen() {
  useEffect(() => {
    if (!buildConfig.extra.panel) return undefined;
    const timer = setTimeout(restart, PANEL_PATIENCE);
    return () => clearTimeout(timer);
  }, []);
  return (
    // The frame keeps a panel's screen on: with the screen off, the timer of the restart would stand still.
    <PanelFrame>
      <ProblemScreen problem={PROBLEM} action="home.restartApp" onPress={restart} />
    </PanelFrame>
  );
}
