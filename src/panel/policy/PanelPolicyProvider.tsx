import { type ReactNode, useEffect, useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PanelPolicyContext } from '../../core/panel/panelContexts';
import { sessionStore } from '../../core/session/sessionStore';
import { createShared } from '../../core/shapes/shared';
import { useStore } from '../../core/shapes/useStore';
import { panelText } from '../../i18n/panelText';
import { useActiveTheme } from '../../theme/ThemeProvider';
import { inertProps } from '../../ui/accessibility/inertProps';
import { AppRequestState } from '../../ui/state/AppRequestState';
import { panelIdle } from '../display/usePanelIdle';
import { SettingsReturn } from '../settings/SettingsReturn';
import { createPanelPolicy } from './createPanelPolicy';
import { SetupView } from './SetupView';

/** Milliseconds within which a check is usually over. Until then a press waits for it. */
const USUAL_CHECK = 500;

const policy = createPanelPolicy();
const startPolicy = createShared(() => policy.start(panelIdle));

/** Lets whoever is signed in reach only what the panel's policy allows, once that was checked. */
export function PanelPolicyProvider({ children }: { children: ReactNode }) {
  const { theme } = useActiveTheme();
  // Before any screen asks the service for something: the rules judge by the session in force.
  useLayoutEffect(startPolicy, []);
  const state = useStore(policy);
  const isSignedIn = useStore(sessionStore, ({ status }) => status === 'authenticated');
  const { status, readySession, sessionGeneration, validating } = state;
  const isReady = status === 'ready' && readySession === sessionGeneration;
  const isChecking = useLasts(isSignedIn && isReady && validating === true, USUAL_CHECK);
  return (
    <PanelPolicyContext value={{ ...state, ...policy.operations }}>
      <View
        {...inertProps(isChecking)}
        style={styles.frame}
        onStartShouldSetResponderCapture={() => {
          policy.operations.activity();
          return false;
        }}
      >
        {isSignedIn && !isReady ? <SetupView /> : children}
        {isSignedIn && isReady ? <SettingsReturn /> : null}
      </View>
      {isChecking ? (
        <View style={[styles.layer, { backgroundColor: theme.background }]}>
          <AppRequestState state="loading" message={panelText('loading')} />
        </View>
      ) : null}
    </PanelPolicyContext>
  );
}

/** True once something has lasted that many milliseconds, until it ends. */
function useLasts(isActive: boolean, ms: number): boolean {
  const [lasts, setLasts] = useState(false);
  useEffect(() => {
    if (!isActive) return undefined;
    const timer = setTimeout(() => setLasts(true), ms);
    return () => {
      clearTimeout(timer);
      setLasts(false);
    };
  }, [isActive, ms]);
  return isActive && lasts;
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  layer: { ...StyleSheet.absoluteFill, zIndex: 100 },
});
